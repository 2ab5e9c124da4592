import type { Flag, Id } from './answer'

/** A user in a record, such as its author. `UserInfo` is the logged-in user's own data. */
export interface Person {
  id: Id
  uid?: Id
  nickname: string
  /** A full picture address. */
  avatar: string
  /** The chat number. */
  u_number?: string
  phone?: string
  ip_city?: string
  updated_at?: string
  mechanism?: Pick<AgencyIdentity, 'uuid' | 'mechanism_type' | 'PPMC'> | NoAgency
}

/** A member's role in an agency: 机构管理员, 运营负责人, 运营合伙人 or 运营成员. */
export const agencyRole = { admin: 'G', manager: 'F', partner: 'H', member: 'C' } as const
export type MemberRole = (typeof agencyRole)[keyof typeof agencyRole]

export interface Agency {
  id: number
  uuid: string
  mechanism_name: string
  /** For example "国家机构" or "社群团体". */
  mechanism_type: string
  /** The agency's brand. `PPMC`: its name. `PPJJ`: a text about it. `avatar`: the key of its logo. */
  PPMC?: string
  PPJJ?: string
  avatar?: string
  category?: string
  status?: number
  is_pay?: Flag
  expired_time?: string
  created_at?: string
  /** The founder's user id. */
  with_user?: Id
  /** By this time the agency should confirm or cancel its requested closing. Nothing enforces that: both are still
   *  possible later, and the agency doesn't close by itself. */
  logoff_time?: string | null
  business_license?: string
  ZZJGDM?: string
  ZZZS?: string
  address?: string
  lng?: Id
  lat?: Id
  phone?: string
  LXYX?: string
  bank_name?: string
  bank_num?: string
  porxy_book?: string
  lp_name?: string
  lp_card_front?: string
  lp_card_reverse?: string
  operator_name?: string
  operator_phone?: string
  operate_card?: string
  operator_card_front?: string
  operator_card_reverse?: string
  /** The agency has passed a review. */
  reviewed?: boolean
  main_business?: string
  hots?: number
}

/** A person's membership in an agency. */
export interface AgencyMember {
  id: number
  uuid: string
  user: Person
  role: MemberRole
  /** On the member's card. `XM`: name. `ZW`: position. `LXDH`: phone. `YX`: mail address. */
  XM: string
  ZW?: string
  LXDH?: string
  YX?: string
  SFZJ?: string
  ZGZJ?: string
  QX?: string
  mechanism?: Pick<Agency, 'id' | 'uuid'>
}

/** The user's membership in an agency. `changeOrganize` takes the membership's `uuid`. */
export interface Membership {
  uuid: string
  mechanism_id: number
  role: MemberRole
  join_time: string
  all_user: AgencyMember[]
  mechanism: Agency
  /** The agency's founder. */
  user?: Pick<Person, 'id'>
}

/** The agency in whose name the user acts. */
export interface AgencyIdentity {
  id: number
  uuid: string
  mechanism_id: number
  mechanism_uuid: string
  mechanism_name: string
  /** The logo's key. */
  mechanism_avatar?: string
  business_license?: string
  /** The member's certificate. */
  ZGZJ?: string
  mechanism_type: string
  /** The agency's industry. */
  category?: string
  role: MemberRole
  XM: string
  ZW?: string
  PPMC?: string
}

/** In a user's record, an empty list stands for "no agency". */
type NoAgency = never[] & { [field in keyof AgencyIdentity]?: undefined }

export interface Qualification {
  /** `ZHMC`: the account's name. `ZHLX`: its kind, "个人账号" or "机构账号". */
  ZHMC: string
  ZHLX: string
  /** `ZZLX`: the kind of the qualification. `ZZMC`: its name. */
  ZZLX: string
  ZZMC: string
  /** The certificate. `RZZL`: its pictures' keys. `ZLBH`: its number. `ZLQX`: how long it is valid. */
  RZZL: string | string[]
  ZLBH: string
  ZLQX: string
  BCSM?: string
}

/** The public part of a qualification. Only its owner gets the certificate. */
export type ShownQualification = Omit<Qualification, 'RZZL' | 'ZLBH' | 'ZLQX'> & Partial<Qualification>

export const LONGEST_NICKNAME = 16

/** The editable fields of a profile. */
export interface Profile {
  nickname: string
  avatar: string
  /** 0 unknown, 1 male, 2 female. */
  sex: number
  age: string
  birthday: string
  introduction: string
  background: string
  addres: string
  school: string
  profession: string
  /** Names joined by "、". */
  interest: string
  watermark: Flag
  /** Who may comment: 0 everyone, 1 the user's fans, 2 people that the user follows. */
  comment_user: number
  /** Whose comments cause a notice: 0 everyone's, 1 those of people that the user follows, 2 nobody's. */
  comment_notify: number
  open_black_word: Flag
  black_word: string
}

export interface UserInfo extends Partial<Profile> {
  id: number
  /** The chat number. It identifies the user in chat frames. */
  u_number: string
  nickname: string
  avatar: string
  phone: string
  mechanism: AgencyIdentity | NoAgency
  /** Empty without a real-name certification. */
  certified?: { type?: string; card_name?: string } | null
  card_name?: string
  card_number?: string
  qualification?: Qualification | null
  is_member?: Flag
  is_youth_mode?: Flag
  /** 0: the user has not set a pay password yet. */
  has_pay_password?: Flag
  /** When the user asked for the account's deletion. */
  logoff_time?: string | null
  /** Empty or 0: no account of this service is connected. */
  wechat?: Id
  alipay?: Id
  qq?: Id
  apple?: Id
  pop_up_reminder?: unknown
  ip_city?: string
  fans_count?: number
  follow_count?: number
  /** The total heat of the user's items (热度), in spite of its name. */
  friends_count?: number
}

export interface LoginToken {
  token: string
  token_type: string
  username?: string
  _id?: Id
}

export interface LoginAnswer {
  message?: string
  data: UserInfo
  token: LoginToken
}

/** The answer to a login with another service's account that has no phone number yet. */
export interface PhoneMissing {
  message: '请绑定手机号'
  data?: { openid?: string }
  qq_user_id?: string
  token?: undefined
}

/** The logged-in user. Stored under the key `user`. */
export interface Session extends LoginToken {
  userinfo: UserInfo
}

/** Identifies the phone when the user logs in. */
export interface Device {
  clientid?: string
  deviceId?: string
  deviceModel?: string
  deviceBrand?: string
}

/** The data of `Device`, with the field names of the operation `/user/edit`. The login page puts this record into the
 *  storage for `bingPhone.vue`, the page that adds a phone number. */
export interface PhoneId {
  clientid?: string
  deviceId?: string
  device?: string
  device_model?: string
}

/** The services whose accounts can be used to log in. */
export type AccountKind = 'wechat' | 'qq' | 'apple' | 'alipay'

/** The proof that an account of another service belongs to the user. */
export interface OtherAccount {
  type: AccountKind
  /** WeChat, Alipay: the authorisation code. */
  code?: string
  /** QQ, Apple: the account's id in that service. The token that belongs to it is `access_token` for QQ, and
   *  `identityToken` for Apple. */
  openid?: string
  access_token?: string
  identityToken?: string
  nickname?: string
  avatar?: string
  gender?: string
  gender_type?: Id
  province?: string
  city?: string
  year?: string
  email?: string
  fullName?: unknown
}

/** A member of an agency on its public staff list. */
export interface StaffRow {
  info: { user: Person; mechanismWithUser: { nickname: string } }
  is_like: Flag
  like_count: number
}

export interface Feedback {
  theme: string
  content: string
  content_img: string | string[]
  name: string
  phone: string
}

export interface FeedbackEntry {
  id: number
  content: string
  created_at: string
  status: number
}

export interface BlockedUser extends Person {
  status?: Flag
}

/** The recognised side of an identity card. */
export interface IdCard {
  face?: { data: { name?: string; idNumber: string } }
  back?: unknown
}

/** A recognised business licence. Empty when the picture shows none. */
export interface BusinessLicence {
  companyName?: string
  creditCode?: string
  businessAddress?: string
  legalPerson?: string
}

import type { Id } from './answer'
import type { Project } from './project'
import type { Listing, SalesRow } from './room'
import type { AgencyMember, Person } from './user'

/** What a customer looks for. */
export interface Demand {
  id?: Id
  GMLX: '买二手' | '租赁' | '买新房'
  FWLX: '住宅' | '商铺' | '写字楼'
  [field: string]: Id | undefined
}

export interface FollowUp {
  id: Id
  name: string
  content: string
  created_at: string
}

/** Whether an agent looks after the customer, or the customer waits in the agency's pool. */
export const customerStatus = { kept: 1, inPool: 2 } as const

export interface Customer {
  id: Id
  name: string
  sex: '男' | '女'
  /** Sent only to the customer's agent, to the heads of the agency, and to partners in accepted cooperations. */
  phone?: string
  /** The agent's rating; 0 without one. */
  score: number
  /** The customer's category and source, joined by "-". */
  from?: string
  group?: string
  /** Loan situation. */
  DKQK?: string
  demand: Demand[]
  user?: Person
  with_user?: Id
  /** One of `customerStatus`. */
  status?: number
  /** Oldest first. */
  follow?: FollowUp[]
  watch?: Pick<Viewing, 'created_at'>[]
  cooperate_uuid?: string
  /** 1: the customer has a deal. */
  flag?: number
  /** 0: no follow-up and no viewing so far. */
  last_record?: number
  created_at?: string
}

export interface CustomerDetail extends Customer {
  last_time?: { created_at: string } | null
}

export type CustomerKeeper = Partial<Pick<AgencyMember, 'XM' | 'LXDH' | 'ZGZJ' | 'role'>> & { u_number?: string }

/** `status` of a viewing: whether the listing's public page shows the agent's feedback. The app sends `status`, and the
 *  server sets the viewing's `DWZS` (对外展示) to match. */
export const feedbackStatus = { shown: 1, hidden: 2 } as const

/** One house shown to one customer. */
export interface Viewing {
  id: Id
  /** "yyyy-mm-dd hh:MM" */
  DKRQ: string
  DKLX?: string
  /** An agent can arrange viewings of several houses at once. `DKFY`: the `SalesRow` ids of all these houses. `room_s`:
   *  the rows themselves, set only in the form that arranges the viewings. */
  DKFY?: Id[]
  room_s?: SalesRow[]
  /** Lists of the options that the agent has ticked. `DKHX`: which homes the customer saw (this one, one with the same
   *  layout, one with the mirrored layout). `DKFK`: how interested the customer is. The server sends each list as JSON
   *  text, or as an empty text. */
  DKHX?: string | string[]
  DKFK?: string | string[]
  /** Reason for dissatisfaction: category and reason, joined by "-". */
  BMYYY?: string
  /** Whether the feedback is shown in public. */
  DWZS?: '是' | '否' | ''
  describe?: string
  address: string
  lng?: Id
  lat?: Id
  status?: (typeof feedbackStatus)[keyof typeof feedbackStatus]
  room?: Listing
  client?: Pick<Customer, 'phone'> & Partial<Customer>
  user?: Omit<Person, 'mechanism'> & {
    mechanism?: { PPMC?: string }
    mechanismWithUser?: { XM?: string; LXDH?: string; mechanism_name?: string }
  }
  created_at?: string
}

/** One of the agent's listings with its leads. */
export interface LeadGroup {
  house: Pick<SalesRow, 'uuid' | 'hand_house'>
  userList: Lead[]
}

export type LeadAction = 'like' | 'collect' | 'zhuanfa' | 'zixun' | 'duibi' | 'baoming' | 'view' | 'active'

export const leadStatus = { waiting: 0, contacted: 1 } as const

export interface Lead {
  id: Id
  action: LeadAction
  user: Person
  /** One of `leadStatus`. */
  status: number
  created_at: string
}

/** A row in the agents' lists of listings. Only cooperations fill the fields below. */
export interface PoolRow extends SalesRow {
  room_id?: Id
  room?: Pick<SalesRow, 'hand_house' | 'status'>
  cooperate_uuid?: string
  cooperate_user?: Partial<Customer>
  cooperate?: { ZLYJ: Id }
}

/** A listing and a customer that are linked. Either the two people who look after them cooperate, or one agent looks
 *  after both and has linked them. */
export interface CustomerCooperation extends PoolRow {
  room_id: Id
  client_id: Id
  cooperate_uuid: string
  cooperate_user: Customer
  ZLYJ: Id
}

export const cooperationStatus = { invited: 0, accepted: 1, ended: 2, completed: 3 } as const

/** A cooperation on one listing, with one or more customers. The customers can have different agents. */
export interface RoomCooperation {
  uuid: string
  /** One of `cooperationStatus`. */
  status: number
  form: Person
  /** The person who has accepted the invitation. If several people have, this is the current user, or the first of them
   *  if the current user isn't among them. It can be the same person as `form`, since agents can link an own listing
   *  with an own customer. */
  to?: Person
  /** The inviter's share of the commission. */
  ZLYJ?: Id
  room: Listing
  client: { client_id: Id; status: number; client: Customer }[]
  created_at?: string
}

/** A cooperation on a customer, with some listings. */
export interface ClientCooperation extends Omit<RoomCooperation, 'room' | 'client'> {
  client: Customer
  room: { ershoufang: Listing }[]
}

/** `type_flag` of a contract, or of an entry in an agency's finances. `fee` occurs only in the finances: the agency has
 *  paid for its certification or its find-house service (找房服务). */
export const dealType = { sale: 1, rent: 2, fee: 3 } as const
export type DealType = Exclude<(typeof dealType)[keyof typeof dealType], typeof dealType.fee>

export interface Deal {
  with_mechanism?: Id
  CJSJ?: string
  CJRQ?: string
  /** `CJZJ`: total price. `CJDJ`: unit price. `ZJ`: rent. */
  CJZJ?: Id
  CJDJ?: Id
  ZJ?: Id
  /** The lease's first and last day. The server sends JSON text, and takes a list or a text joined by ",". */
  ZQ?: string | string[]
  /** `FWF`: service fee. `YJZE`: commission. */
  FWF?: Id
  YJZE?: Id
  HTFJ?: string | string[]
  KY?: Id
  type_flag?: DealType
  area?: Id
  real_kickback?: Id
  room_id?: Id
  cooperate_uuid?: string
  [field: string]: unknown
}

export const contractStatus = { signed: 1, closed: 2, void: 3 } as const

export interface Contract extends Deal {
  id: Id
  status: (typeof contractStatus)[keyof typeof contractStatus]
  room_name?: string
  /** The seller's name, for everybody who may read the contract. */
  sell_user?: string
  /** `buy_user`: the buyer's name. `kyInfo`: the buyer's record as a customer, if there is one. */
  buy_user?: string
  kyInfo?: Partial<Customer> & Kept
  roomInfo?: { hand_house?: Listing; project?: Project; status?: SalesRow['status'] } & Kept
  /** The signing agent. */
  machanism?: Partial<AgencyMember> & { machanism_name?: string }
}

/** The agent who looks after the listing or the customer of a contract. */
interface Kept {
  manage?: { machanism_user?: Partial<Pick<AgencyMember, 'XM' | 'LXDH'>> }
}

/** What one member of the agency has earned. */
export interface Performance {
  id: Id
  with_user: Id
  XM: string
  nickName?: string
  ZW?: string
  avata: string
  receivablesTotal: number
  actualPaymentTotal: number
}

export interface Finance {
  receivablesTotal: number
  actualPaymentTotal: number
  refundTotal: number
  expenditureTotal: number
  data: {
    id: Id
    type_flag: DealType | typeof dealType.fee
    room_name: string
    real_kickback: number
    created_at: string
  }[]
}

import type { Answer, Flag, Id } from './answer'
import type { Agency, AgencyMember, Person } from './user'

/** Paths and queries say "ershoufang" for "住宅" and "shangban" for the others. */
export type RoomKind = '住宅' | '商铺' | '写字楼'
export type RoomFamily = 'ershoufang' | 'shangban'
export type Trade = '出售' | '出租'

/** 0 submitted, 1 to be reviewed, 4 to be shelved, 5 on shelf, 6 off shelf, 7 sold, 8 deleted. */
export type ListingStatus = 0 | 1 | 4 | 5 | 6 | 7 | 8

/** Object keys of pictures: a list, or texts joined by ",". */
type Pictures = string | string[]

/** Shops and offices keep their values here; `SJ` and `ZJ` are the owner's numbers, unlike on the listing. */
export interface BusinessInfo {
  SJ?: string
  ZJ?: string
  SJ_price?: number
  ZJ_price?: number
  /** In 元 a m², and for a rent a m² and month. */
  DJ_price?: number
  MJ?: number
  XM?: string
  YT?: string
  XXDZ?: string
  [field: string]: unknown
}

export interface Listing {
  id: Id
  uuid: string
  LRLX: RoomKind
  JYLX: Trade
  name?: string
  status?: ListingStatus
  /** Price in 万元, rent in 元 a month, area in m². */
  SJ?: number
  ZJ?: number
  MJ?: number
  /** Layout, orientation, decoration, number of floors. */
  HX?: string
  CX?: string
  ZX?: string
  ZLC?: Id
  /** Unit, floor and door, joined by "-". */
  XXDZ?: string
  /** Tags, joined by "、". */
  BQ?: string
  cover?: string
  /** Pictures of the inside, the outside, the layout and the certificates. */
  SNT?: Pictures
  SWT?: Pictures
  HXT?: Pictures
  WYDZ?: Pictures
  /** The owner's name, phone and identity number: only for those who keep or entered the listing. */
  YZXM?: string
  YZSJ?: string
  YZSFZ?: string
  /** The listing code that some cities ask for. */
  YFYM?: string
  /** The share of the commission for a cooperating agent. */
  ZLYJ?: Id
  room?: Project
  with_room?: Id
  room_matching?: Facility[]
  info?: Record<string, unknown>
  rent?: Record<string, unknown>
  /** The first is the listing's own. */
  room_building?: Building[]
  /** The community's house types, plot data and utilities. */
  room_house_type?: HouseType[]
  room_info?: PlotInfo
  room_life?: PlotInfo
  business?: { business_info: BusinessInfo; business_rent?: Record<string, unknown> }
  is_flow?: Flag
  is_like?: Flag
  hots?: number
  like_count?: number
  collection_number?: number
  with_user?: Id
  /** Without an id while the listing is in no agent's hands. */
  user?: Partial<Person>
  mechanism?: Partial<Agency>
  follow?: { user?: Partial<Person>; created_at: string; info: string }[]
  created_at?: string
  [field: string]: unknown
}

/** A listing's or a project's entry in the sales centre. Notices, viewings and reviews name it by this `id`. */
export interface SalesRow {
  id: Id
  uuid?: string
  /** 2: it lies in the public pool. */
  status: ListingStatus | 2
  /** The agent who keeps it; 0 in the public pool. */
  with_user?: Id
  /** 2: it was taken from the public pool. */
  before_status?: ListingStatus | 2
  hand_house?: Listing
  project?: Project
  /** 0 for the one of the two that doesn't apply. */
  room_ershoufang_id?: Id
  room_new_project_id?: Id
  user?: Partial<Person>
  mechanism?: Partial<Agency>
  /** The uuids of the members who keep the listing. */
  economic_man?: string[]
  /** Whether the reader may change the listing. */
  editable?: boolean
  /** What a m² costs in the community: 万元 for a sale, 元 a month for a rental. */
  ProjectAvgPrice?: Id
  end_date?: string
  created_at?: string
}

/** The agent who keeps a listing, with the card in the agency. */
export type Maintainer = Omit<Person, 'mechanism'> & { mechanism?: Partial<AgencyMember> }

export interface Facility {
  id?: Id
  type: string
  name: string
  XXDZ?: string
  lng: Id
  lat: Id
}

export interface Building {
  id?: Id
  with_room?: Id
  /** Name, address, units, floors above and below ground, rooms. */
  LDMC: string
  XZDZ?: string
  DYH?: Id
  LCDS?: Id
  LCDX?: Id
  SH?: Id
  SFYDT?: '是' | '否'
  DTS?: Id
  THBL?: string
  JCND?: string
  CQNX?: string
  TJYT?: string
  JYQS?: string
  JSLX?: string
  JZJG?: string
  XWSS?: string
  WYLX?: string
  /** Special floors: a list as JSON text. */
  TSLC?: string
  /** On a new project: its number, use and decoration. */
  LDH?: Id
  FWYT?: string
  ZX?: string
  /** Opening, handover, floors, units, and homes a floor. */
  KPSJ?: string
  JFSJ?: string
  CS?: Id
  DY?: Id
  HS?: Id
}

export interface HouseType {
  id?: Id
  with_building?: Id
  MJ: Id
  HX: string
  CX?: string
  HXT?: string
  /** Rooms, halls and bathrooms joined by "-", on the public pages. */
  HXMC?: string
  HXPMT?: string
  CKZJ?: Id
  XSZT?: string
  /** The show flat's panorama. */
  YBFSJT?: string
  name?: string
  toward?: string
  price?: Id
  area?: Id
  img?: string
  updated_at?: string
}

/** A unit of a new project that is recommended beside it. */
export interface RecommendedUnit {
  id: Id
  XSZT?: string
  hots?: number
  /** Building, unit and door. */
  LDH: Id
  DYH: Id
  FH: Id
  HX: string
  CX?: string
  MJ: Id
  /** Price before and after the discount. */
  YSZJ?: Id
  YHZJ?: Id
  HXT?: string
  FWYT?: string
  /** Two hours, such as "2024-03-01 09", joined by "~". */
  HDQX?: string
  mechanism_with_user_id?: Id
  userInfo?: { user: Person }
}

/** A project's sales consultant: name and mobile number. */
export interface Consultant {
  id: Id
  XM: string
  SJ: string
  is_like?: Flag
  user?: Pick<Person, 'avatar'>
}

/** Something that buyers can sign up for. */
export interface SalesActivity {
  id: Id
  title: string
  describe?: string
  total_number?: number
  active_start?: string
  active_end?: string
  active_rules?: string
}

/** Plot data, with an `id` of its own once stored. */
export type PlotInfo = { id?: Id } & Record<string, unknown>

/** A listing with its sales-centre row and, for agents, who keeps it. */
export interface ListingAnswer extends Answer<Listing> {
  sales: SalesRow
  user?: Maintainer
}

/** An entry of the agent's browsing history. */
export interface VisitedRoom {
  id: Id
  room: Listing
  business?: Listing['business']
  from_page?: Id
  hots?: number
  created_at: string
}

/** A new-home project, or the community that a listing lies in. */
export interface Project {
  id: Id
  uuid?: string
  LRLX?: RoomKind
  /** Name, alias, cover, tags joined by "、", address. */
  LPMC: string
  LPBC?: string
  LPFM?: string
  LPBQ?: string
  LPDZ?: string
  /** Province, city and district, joined by "-"; then business area and street address. */
  SSCQ?: string
  SSSQ?: string
  XZDZ?: string
  lat?: Id
  lng?: Id
  KFS?: string
  KFQY?: string
  XSZT?: string
  /** Average price. */
  DJ?: Id
  ZLDS?: Id
  ZHS?: Id
  XQ_DMZP?: Pictures
  XQ_LDZP?: Pictures
  XQ_PTZP?: Pictures
  XQ_WLMZP?: Pictures
  XQ_YLZP?: Pictures
  XQ_SP?: Pictures
  info?: PlotInfo
  life?: PlotInfo
  building?: Building[]
  house_type?: HouseType[]
  matching?: Facility[]
  consultant?: Consultant[]
  recommend?: RecommendedUnit[]
  active?: SalesActivity[]
  /** Use, years of property right, the numbers of its buildings and their structure. */
  installment?: { FWYT?: string; CQNX?: Id; LDH?: string; JZJG?: string; JZLX?: string }[]
  /** Reference price per m², total in 万元, latest opening and handover, state, the building's number. */
  sell?: {
    CKJJ?: Id
    CKZJ?: Id
    ZXKPSJ?: string
    ZJJFSJ?: string
    XSZT?: string
    BDLD?: Id
    [field: string]: unknown
  }[]
  information?: { BT: string; SJ: string }[]
  dynamic?: { SJ: string; time: string }[]
  is_flow?: Flag
  is_like?: Flag
  hots?: number
  like_count?: number
  collection_number?: number
  share_count?: number
  /** 0 not submitted, 1 under review, 2 on shelf. */
  status?: 0 | 1 | 2
  user?: Partial<Person>
  writer?: Pick<Person, 'id'>
  /** Whether the reader may change it. */
  editable?: Flag
  mechanism?: Partial<Agency>
  [field: string]: unknown
}

/** What the bar under a detail page acts on. Projects act by their `uuid`, listings by their `id`. */
export interface PropertyBar {
  type: 'project' | 'ershoufang' | 'zulin' | 'shangban'
  uuid: string
  id: Id
  name: string
  cover?: string
  is_flow?: Flag
  collection_number?: number
  is_like?: Flag
  like_count?: number
  share_count?: number
  hots?: number
  /** The publisher, who may get a reward. */
  user?: { id?: Id }
}

export interface RoomComment {
  id: Id
  comment_user: {
    comment_user_id?: Id
    comment_user_avatar: string
    comment_user_nickname: string
  }
  comment_content: string
  is_like?: Flag
  like_count?: number
  created_at?: string
}

export interface Question {
  id: Id
  content: string
  question_user?: Person
  reply_list: { id?: Id; content: string; created_at?: string; reply_user?: Person }[]
}

/** What an agent writes about a listing, named by its sales-centre row. */
export interface AgentReview {
  id?: Id
  sales_center_id: Id
  selling_points: string
  unit_types_desc?: string
  community_introduction?: string
  surrounding_supporting?: string
  other_desc?: string
  userInfo?: { user: Person & { user?: string }; mechanismWithUser?: { XM: string; LXDH: string } }
}

/** Who may comment on a listing, and with which words not. */
export interface CommentSettings {
  with_center: Id
  comment_people_flag?: Id
  forbidden_flag?: Id
  forbidden_words: string[]
  [field: string]: unknown
}

/** The entry form as it stood, under the draft's `key`. */
export interface ListingDraft {
  key: string
  name?: string
  create_time?: string
  [field: string]: unknown
}

export interface Valuation {
  projectInfo: Pick<Project, 'LPMC'>
  area_price_array: { price: number; lastPrice: number; lastAveragePrice: number; total_num: number }
  /** One price a month. */
  year_data: number[]
}

export interface PastValuation {
  id: Id
  project: Pick<Project, 'LPMC'>
  room_num: Id
  area: Id
  average_price: number
  created_at: string
}

/** Where an agency serves customers. */
export interface ServicePoint {
  id: Id
  mechanism_name: string
  mechanism_type?: string
  main_business?: string
  address: string
  lat: Id
  lng: Id
}

/** What an agent tells buyers of a viewing. */
export interface ViewingFeedback {
  id: Id
  user?: { nickname?: string; user?: Person; mechanismWithUser?: { XM?: string } }
  info?: string
}

/** Listings, and what the sales centre keeps about them. */
import type { Answer, Flag, Id } from './answer'
import type { Facility, Building, HouseType, PlotInfo, Project } from './project'
import type { RoomKind, Pictures } from './property'
import type { Agency, AgencyMember, Person } from './user'

/** Paths and queries say "ershoufang" for "住宅" and "shangban" for the other kinds. */
export type RoomFamily = 'ershoufang' | 'shangban'
export type Trade = '出售' | '出租'

/** 0 submitted, 1 to be reviewed, 4 to be shelved, 5 on shelf, 6 off shelf, 7 sold, 8 deleted. */
export type ListingStatus = 0 | 1 | 4 | 5 | 6 | 7 | 8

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
  /** False when the reader may not change the listing. */
  editable?: boolean
  /** What a m² costs in the community: 万元 for a sale, 元 a month for a rental. */
  ProjectAvgPrice?: Id
  end_date?: string
  created_at?: string
}

/** The agent who keeps a listing, with the card in the agency. */
export type Maintainer = Omit<Person, 'mechanism'> & { mechanism?: Partial<AgencyMember> }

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

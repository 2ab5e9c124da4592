/** Listings, and their entries in the sales centre. */
import type { Answer, Flag, Id } from './answer'
import type { Facility, Building, HouseType, PlotInfo, Project } from './project'
import type { RoomKind, Pictures } from './property'
import type { Agency, AgencyMember, Person } from './user'

/** "ershoufang": homes (住宅). "shangban": shops and offices. */
export type RoomFamily = 'ershoufang' | 'shangban'
export type Trade = '出售' | '出租'

export const listingStatus = {
  /** Refused by the agency, or given back to its pool. */
  toSubmit: 0,
  inReview: 1,
  /** Only for an entry in the sales centre: nobody looks after the listing. */
  inPool: 2,
  toShelve: 4,
  onShelf: 5,
  offShelf: 6,
  /** Sold or let. */
  sold: 7,
  deleted: 8,
} as const
export type ListingStatus = (typeof listingStatus)[keyof typeof listingStatus]

/** `sort_room_use_type` of the filters. */
export const offerType = {
  homeSale: 1,
  project: 2,
  homeRent: 3,
  shopRent: 4,
  shopSale: 5,
  officeRent: 6,
  officeSale: 7,
} as const
export const isBusinessSale = (type: unknown): boolean =>
  [offerType.shopSale, offerType.officeSale].some((one) => one === Number(type))

/** The values of a shop or an office. `SJ` and `ZJ`: the owner's phone numbers. `SJ_price` and `ZJ_price`: price and
 *  rent. */
export interface BusinessInfo {
  SJ?: string
  ZJ?: string
  SJ_price?: number
  ZJ_price?: number
  /** The unit price: in 元 a m² for a sale, in 元 a m² and month for a rent. */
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
  /** Only on a home: `SJ` is the price in 万元, `ZJ` the rent in 元 a month, `MJ` the area in m². `priceOf` and `areaOf`
   *  read price and area of any listing. */
  SJ?: number
  ZJ?: number
  MJ?: number
  /** `HX`: layout. `CX`: orientation. `ZX`: decoration. `ZLC`: number of floors of the building. */
  HX?: string
  CX?: string
  ZX?: string
  ZLC?: Id
  /** Unit, floor and door, joined by "-". */
  XXDZ?: string
  /** Tags, joined by "、". */
  BQ?: string
  cover?: string
  /** Pictures. `SNT`: inside. `SWT`: outside. `HXT`: layout. `WYDZ`: certificates. */
  SNT?: Pictures
  SWT?: Pictures
  HXT?: Pictures
  WYDZ?: Pictures
  /** The owner's name (`YZXM`), phone (`YZSJ`) and the pictures of the identity card (`YZSFZ`). Sent only to the
   *  listing's keeper, the person who created the listing, and the agency's heads. */
  YZXM?: string
  YZSJ?: string
  YZSFZ?: string
  /** The official listing code that some cities require. */
  YFYM?: string
  /** The share of the commission for a cooperating agent. */
  ZLYJ?: Id
  room?: Project
  with_room?: Id
  room_matching?: Facility[]
  info?: Record<string, unknown>
  rent?: Record<string, unknown>
  /** The first building is the listing's own. */
  room_building?: Building[]
  /** `room_house_type`, `room_info`, `room_life`: the community's house types, its facts (areas, parking,
   *  fees, developer) and its utilities. */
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
  /** The agent who keeps the listing, or its private owner. Without an `id` nobody keeps it. */
  user?: Partial<Person>
  mechanism?: Partial<Agency>
  follow?: { user?: Partial<Person>; created_at: string; info: string }[]
  created_at?: string
  [field: string]: unknown
}

/** The entry of a listing or a project in the sales centre. */
export interface SalesRow {
  id: Id
  uuid?: string
  status: ListingStatus
  /** The agent who keeps the entry; 0 in the public pool. */
  with_user?: Id
  /** `inPool` while an agent's request to take the entry over from the public pool is in review. */
  before_status?: ListingStatus
  hand_house?: Listing
  project?: Project
  /** `room_ershoufang_id` is set for a listing, `room_new_project_id` for a new project. The other one is 0. */
  room_ershoufang_id?: Id
  room_new_project_id?: Id
  user?: Partial<Person>
  mechanism?: Partial<Agency>
  /** The uuids of the members who keep the listing. */
  economic_man?: string[]
  /** False: the viewer may not change the listing. */
  editable?: boolean
  /** The average price of a m² in the community: in 万元 for a sale, in 元 a month for a rent. */
  ProjectAvgPrice?: Id
  end_date?: string
  created_at?: string
}

/** The agent who keeps a listing, with the agent's membership in the agency. */
export type Maintainer = Omit<Person, 'mechanism'> & { mechanism?: Partial<AgencyMember> }

/** `user` is set only for an agency's listing. */
export interface ListingAnswer extends Answer<Listing> {
  sales: SalesRow
  user?: Maintainer
}

/** `from_page`: where a listing was opened. */
export const visitPlace = { publicPage: 1, workbench: 2 } as const

/** An entry of the agent's browsing history. */
export interface VisitedRoom {
  id: Id
  room: Listing
  business?: Listing['business']
  /** One of `visitPlace`. */
  from_page?: Id
  hots?: number
  created_at: string
}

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

/** `comment_people_flag`. */
export const commentWriters = { everybody: 1, agency: 2, nobody: 3 } as const

export interface CommentSettings {
  with_center: Id
  comment_people_flag?: Id
  forbidden_flag?: Id
  forbidden_words: string[]
  [field: string]: unknown
}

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

/** What an agent reports to buyers about a viewing. */
export interface ViewingFeedback {
  id: Id
  user?: { nickname?: string; user?: Person; mechanismWithUser?: { XM?: string } }
  info?: string
}

/** New-home projects and communities, with their buildings and house types. */
import type { Flag, Id } from './answer'
import type { RoomKind, Pictures } from './property'
import type { Agency, Person } from './user'

export const projectStatus = { draft: 0, inReview: 1, published: 2 } as const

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
  /** The panorama of the show flat. */
  YBFSJT?: string
  name?: string
  toward?: string
  price?: Id
  area?: Id
  img?: string
  updated_at?: string
}

/** A home that is recommended on the page of its new project. */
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
  /** The price before and after the discount. */
  YSZJ?: Id
  YHZJ?: Id
  HXT?: string
  FWYT?: string
  /** The period of the discount: two hours such as "2024-03-01 09", joined by "~". */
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
  /** Reference price per m², total price in 万元, latest opening and handover, sales status and building number. */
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
  status?: (typeof projectStatus)[keyof typeof projectStatus]
  user?: Partial<Person>
  writer?: Pick<Person, 'id'>
  /** False: the viewer may not change the project. */
  editable?: boolean
  mechanism?: Partial<Agency>
  [field: string]: unknown
}

export interface Question {
  id: Id
  content: string
  question_user?: Person
  reply_list: { id?: Id; content: string; created_at?: string; reply_user?: Person }[]
}

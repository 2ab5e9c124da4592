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
  /** `LDMC`: name. `XZDZ`: address. `DYH`: the unit's number (单元号). `LCDS`, `LCDX`: floors above and below ground.
   *  `SH`: homes on each floor. */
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
  /** `LDH`: the building's number. `FWYT`: use. `ZX`: decoration. */
  LDH?: Id
  FWYT?: string
  ZX?: string
  /** `KPSJ`: start of sales. `JFSJ`: handover. `CS`, `DY`, `HS`: the same as `LCDS`, `DYH`, `SH`. */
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
  /** Rooms, halls and bathrooms, joined by "-". */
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
  /** `LDH`: building. `DYH`: unit. `FH`: door. */
  LDH: Id
  DYH: Id
  FH: Id
  HX: string
  CX?: string
  MJ: Id
  /** In 万元. `YSZJ`: the price of the whole home. `YHZJ`: this price after the discount. */
  YSZJ?: Id
  YHZJ?: Id
  HXT?: string
  FWYT?: string
  /** The period of the offer (活动期限), to the hour, such as "2024-03-01 09~2024-03-11 18". */
  HDQX?: string
  mechanism_with_user_id?: Id
  userInfo?: { user: Person }
}

/** A project's sales consultant. `XM`: name. `SJ`: mobile number. */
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

export type PlotInfo = { id?: Id } & Record<string, unknown>

/** A new-home project, or the community that a listing lies in. */
export interface Project {
  id: Id
  uuid?: string
  LRLX?: RoomKind
  /** `LPMC`: name. `LPBC`: alias. `LPFM`: cover. `LPBQ`: tags, joined by "、". `LPDZ`: address. */
  LPMC: string
  LPBC?: string
  LPFM?: string
  LPBQ?: string
  LPDZ?: string
  /** `SSCQ`: province, city and district, joined by "-". `SSSQ`: business area. `XZDZ`: street address. */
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
  /** Each entry describes the buildings whose numbers are in `LDH`. `FWYT`: use. `CQNX`: how many years the ownership
   *  lasts (产权年限). `JZJG`: structure. `JZLX`: building type. */
  installment?: { FWYT?: string; CQNX?: Id; LDH?: string; JZJG?: string; JZLX?: string }[]
  /** `BDLD`: the number of the building that the entry describes. `CKJJ`: reference price per m². `CKZJ`: total price,
   *  in 万元. `ZXKPSJ`: the day when sales begin. `ZJJFSJ`: the day when buyers get their homes. `XSZT`: sales status. */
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

export const questionLength = { least: 5, most: 50 } as const

export interface Question {
  id: Id
  content: string
  question_user?: Person
  reply_list: { id?: Id; content: string; created_at?: string; reply_user?: Person }[]
}

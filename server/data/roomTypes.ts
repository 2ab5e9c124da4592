/** The types of listings and of their entries in the sales centre. */
import { listingStatus, type Listing, type ListingStatus } from '../../src/model/room'
import type { Estate } from './projectTypes'
import { DAY, sequence, stamp, uuidOf } from './seed'

/** In the order in which `room_type` numbers them. */
export const roomKinds = ['住宅', '商铺', '写字楼'] as const

export interface Room extends Listing {
  id: number
  uuid: string
  with_room: number
  /** The agent who entered it, or the owner. */
  with_user: number
  /** 0 for an owner's own listing. */
  with_mechanism: number
  notes: { by: number; created_at: string; info: string }[]
  created_at: string
  /** When the latest price was published. Absent if this price isn't lower than the one before. */
  cut_at?: string
}

export interface Row {
  id: number
  uuid: string
  status: ListingStatus
  before_status: ListingStatus
  /** Either a listing or a project. */
  room?: Room
  project?: Estate
  /** The agent who keeps it; 0 in the public pool. */
  keeper: number
  agency: number
  economic_man: string[]
  end_date: string
  created_at: string
  reason?: string
}

export const nextRoomId = sequence(30_001)
const nextRowId = sequence(50_001)

/** Separates picture keys that share one text field. */
export const JOINT = '|-=-|'

const latest = new Date(Date.now() + 60 * DAY)
export function makeRow(values: Pick<Row, 'status'> & Partial<Row>): Row {
  const id = nextRowId()
  return {
    id,
    uuid: uuidOf('row', id),
    before_status: listingStatus.toSubmit,
    keeper: 0,
    agency: 0,
    economic_man: [],
    end_date: stamp(latest.getTime() - (id % 50) * DAY),
    created_at: stamp(),
    ...values,
  }
}

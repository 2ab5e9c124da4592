/** The cards that travel as chat messages: a listing or a project, and an invitation to work together. */
import { formatImage } from '@/utils/image'
import type { Id } from './answer'
import { cooperationStatus, type Customer, type Demand } from './customer'
import { demandName, demandSummary } from './demandSummary'
import type { Project } from './project'
import type { Listing } from './room'

/** "room" opens a listing, "house" a project. */
export interface PropertyCard {
  type: 'room' | 'house'
  JYLX?: string
  LRLX?: string
  name?: string
  label?: string
  price: string
  cover: string
  id: Id
}

function figuresOf({ LRLX, SJ, ZJ, MJ, business }: Listing) {
  const { SJ_price, ZJ_price, MJ: area } = business?.business_info ?? {}
  return LRLX === '住宅' ? { price: SJ, rent: ZJ, area: MJ } : { price: SJ_price, rent: ZJ_price, area }
}

export function roomCard(listing: Listing): PropertyCard {
  const { JYLX, LRLX, name, HX, CX, room, cover, uuid } = listing
  const { price, rent, area } = figuresOf(listing)
  const [amount, unit] = JYLX === '出售' ? [price, '万'] : [rent, '元/月']
  return {
    type: 'room',
    JYLX,
    LRLX,
    name,
    label: LRLX === '住宅' ? ['Quorvi优选', HX, area && `${area}m²`, CX].filter(Boolean).join('/') : room?.XZDZ,
    price: amount ? amount + unit : '',
    cover: formatImage(cover),
    id: uuid,
  }
}

export function houseCard({ XSZT, LRLX, LPMC, LPBQ, LPFM, sell, id }: Project, { priced = true } = {}): PropertyCard {
  const reference = sell?.[0]?.CKJJ
  const price = !priced ? '' : reference ? `${reference}元/㎡` : '暂未公示'
  return { type: 'house', JYLX: XSZT, LRLX, name: LPMC, label: LPBQ, price, cover: formatImage(LPFM), id }
}

/** The record at which an agent starts an invitation to cooperate: the agent's own listing or customer, or another
 *  agent's. With `partnersListing`, for example, the agent has a customer for another agent's listing. */
export const inviteType = { ownListing: 0, partnersListing: 1, ownCustomer: 2, partnersCustomer: 3 } as const
export type InviteType = (typeof inviteType)[keyof typeof inviteType]

const { ownListing, partnersListing, ownCustomer, partnersCustomer } = inviteType
const isOneOf = (type: unknown, types: InviteType[]) => types.some((one) => one === Number(type))
export const startsFromListing = (type: unknown) => isOneOf(type, [ownListing, partnersListing])
export const startsFromOwn = (type: unknown) => isOneOf(type, [ownListing, ownCustomer])
export const inviterBringsListing = (type: unknown) => isOneOf(type, [ownListing, partnersCustomer])

const demandLine = (demand: Demand) => ({
  title: demandName(demand),
  value: demandSummary(demand, { units: false, keepEmpty: true }),
})

interface Invited {
  invite: string
  type: InviteType
  from: { id: Id; nickname?: string }
  ZLYJ: string
  listing: Listing
  /** The listing's entry in the sales centre. */
  row: { id: Id; uuid?: string; status?: number }
  customer: Pick<Customer, 'id' | 'name' | 'sex' | 'demand'>
  /** The nicknames of the agents who look after the listing and the customer. */
  keepers: { listing?: string; customer?: string }
}

export function inviteCard({ invite, type, from, ZLYJ, listing, row, customer, keepers }: Invited) {
  const { price, rent, area } = figuresOf(listing)
  const named = startsFromListing(type) ? listing : row
  return {
    type: 'invite',
    invite,
    sendUser: from.id,
    sendMsg: `${from.nickname ?? ''}${type === ownListing ? '有房源想与你合作' : '有客源想与你合作'}`,
    ZLYJ,
    sendNickName: from.nickname,
    room: listing.uuid,
    roomMaintainUser: keepers.listing,
    area,
    name: listing.name,
    price,
    rent,
    LPMC: listing.room?.LPMC,
    roomStatus: row.status,
    houseType: listing.LRLX === '住宅' ? listing.HX : null,
    cover: formatImage(listing.cover),
    customer: customer.id,
    customerMaintainUser: keepers.customer,
    customerName: customer.name,
    customerSex: customer.sex,
    customerStatus: null,
    customerDemand: customer.demand.map(demandLine),
    status: cooperationStatus.invited,
    invite_type: type,
    room_id: named.id,
    room_uuid: named.uuid,
    client_id: customer.id,
  }
}

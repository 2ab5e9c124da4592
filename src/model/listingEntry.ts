/** The values of a listing in the entry form and in the form with all details, and their conversion from and to the
 *  server's record. */
import { listFrom } from '@/utils/untrustedRecord'
import { numberOf, plainNumber } from '@/utils/written'
import { flatListing } from './houseDetails'
import { isHome, perSquareMetre, trimTrailingZeros } from './houseFacts'
import type { RoomKind } from './property'
import type { Listing, Trade } from './room'

type Values = Record<string, unknown>
export interface ListingKind {
  LRLX: RoomKind
  JYLX: Trade
}
/** `key`: if the form was filled from a stored draft, the key of this draft. `writing`: the key of a new draft. If the
 *  app sends the new draft again, the server recognises the key and replaces the draft. */
export type ListingForm = ListingKind & Values & { key?: string; writing?: string }

const names = (text: string) => text.trim().split(/\s+/)

/** The fields of the entry form that a shop or an office stores directly in its record. The others are in `business`,
 *  and `BQ` is in both. A home stores all fields directly in its record. */
export const recordFields = names('name cover BQ with_room YFYM with_building KFSJ WTLY')
const sharedNames = names('YZSFZ WYDZ XXDZ ZLC MJ SJ ZJ SNT HXT SWT')
const homeNames = names('YZXM YZSJ QTLXR HX CX ZX FWXZ WDSF')
const businessNames = names('XM QTYZ SJ_price ZJ_price KFZCGS WYZT GJSL LBJSL HYSSL YT TCWLX ZXQK JJQK')
export const entryFields = (kind: ListingKind) => [
  ...recordFields,
  ...sharedNames,
  ...(isHome(kind) ? homeNames : businessNames),
]
export const infoFields = names(`
  SFYY HKQK DYQK SFSHKQ QWCSZQ CQSFGY LXRSFWYZ HYZK SFHTF SFXS SFWY FKFS SFXG YGJG GHZDJ SFTGYSSP YWCW XQME ZXQK JFRQ
  FWGJ ZXRQ ZSMJ CQMJ SFMN JYQS FWYT GZQK ZSXQ FBDJRQ QSPRQ GFHTQDSJ YCJJ CQJG JFKYSJ XYZLSJ TNMJ`)
export const rentFields = names(`
  ZQYQ ZKYQ ZLYQ CZYY LXRSFWYZ CQSFGY SFSCCZ YZCDYJ FKFS YZDJ YSQK FWSS FWGJ JJ JD ZXNF YWCW GPSJ WTCS BZ YJ JZPL ZDZQ
  ZCZQ QZSJ ZJNZZPL ZJNZCGDJE ZXMZQ ZRFQK JTJE`)

export const isSale = ({ JYLX }: ListingKind) => JYLX === '出售'
/** The name of the field with the price. On a shop or an office `SJ` and `ZJ` hold the owner's phone numbers, not
 *  prices. */
export const priceField = (kind: ListingKind) => `${isSale(kind) ? 'SJ' : 'ZJ'}${isHome(kind) ? '' : '_price'}`
export const priceLabel = (kind: ListingKind) => (isSale(kind) ? '售价' : '租价')
export const ownerFields = (kind: ListingKind) =>
  isHome(kind) ? { name: 'YZXM', phone: 'YZSJ', contacts: 'QTLXR' } : { name: 'XM', phone: 'SJ', contacts: 'QTYZ' }

export const LONGEST_TITLE = 20

export const isAmount = (value: unknown) => /^\d{0,12}(\.\d*)?$/.test(plainNumber(String(value))) && numberOf(value) > 0

export const FLOOR_TOO_HIGH = '楼层不能高于总楼层'
export const isAboveTop = (floor: unknown, floors: unknown) => numberOf(floor) > numberOf(floors)

export const WRONG_AGENCY = '当前机构类型不能发布房源'
const propertyTrades = ['地产开发', '物业运营', '中介经纪', '物业经纪']
/** An agency may publish listings only if it is in the property trade. Agencies from the older registration form may
 *  have their trade in `mechanism_type` instead of `category`. */
export const mayPublish = (agency?: { mechanism_type: string; category?: string }) =>
  !agency || propertyTrades.some((trade) => trade === agency.mechanism_type || trade === agency.category)

/** `DJ_price` of a shop or an office: the price per m², in 元. A rent is given per m² and month. */
export function formatUnitPrice({ SJ_price, ZJ_price, MJ }: Values): string | null {
  const total = Number(SJ_price) * 10_000 || Number(ZJ_price)
  return total && Number(MJ) ? (total / Number(MJ)).toFixed(2) : null
}

/** In 元 a m², for a rent in 元 a m² and day. */
export function shownUnitPrice(form: ListingForm): string {
  const monthly = !isHome(form) && !isSale(form) && Number(form.DJ_price)
  const figure = monthly ? monthly / 30 : perSquareMetre(form[priceField(form)], form.MJ, isSale(form))
  return figure > 0 && Number.isFinite(figure) ? trimTrailingZeros(figure) : ''
}

const PICTURES = '|-=-|'
const joiners: Record<string, string> = {
  ...Object.fromEntries(names('cover WYDZ SNT HXT SWT').map((name) => [name, PICTURES])),
  ...Object.fromEntries(names('BQ YT FWSS JJ JD').map((name) => [name, '、'])),
}
const isContacts = (name: string) => name === 'QTLXR' || name === 'QTYZ'

/** Older records join lists by commas. */
function read(name: string, stored: unknown): unknown {
  if (Array.isArray(stored)) return [...stored]
  if (isContacts(name)) return listFrom(stored)
  const joiner = joiners[name]
  return joiner ? String(stored).replaceAll(joiner, ',').split(',').filter(Boolean) : stored
}

function write(name: string, value: unknown): unknown {
  if (!Array.isArray(value)) return value
  return isContacts(name) ? JSON.stringify(value) : value.join(joiners[name])
}

function take(values: Values, wanted: string[], convert: typeof read): Values {
  const given = wanted.filter((name) => values[name] !== undefined && values[name] !== null)
  return Object.fromEntries(given.map((name) => [name, convert(name, values[name])]))
}

export function listingFormOf(listing: Listing, further: string[] = []): ListingForm {
  const { XXDZ = '', ...values } = take(flatListing(listing), [...entryFields(listing), ...further], read)
  const [unit, louceng, mengpai] = String(XXDZ).split('-')
  return { ...values, LRLX: listing.LRLX, JYLX: listing.JYLX, unit, louceng, mengpai }
}

/** Lists that several colleagues may edit at the same time. They are merged when saved. */
export const sharedLists = names('BQ YT SNT HXT SWT FWSS JJ JD QTLXR QTYZ economic_man')

export const detailFormOf = (listing: Listing) =>
  listingFormOf(listing, [...infoFields, ...rentFields, 'DJ_price', 'created_at'])

const storedUnitPrice = (form: ListingForm) => (isHome(form) ? {} : { DJ_price: formatUnitPrice(form) })

export function payloadOf(form: ListingForm): Values {
  const { LRLX, JYLX, unit, louceng, mengpai } = form
  return {
    ...take(form, entryFields(form), write),
    ...storedUnitPrice(form),
    LRLX,
    JYLX,
    XXDZ: [unit, louceng, mengpai].filter(Boolean).join('-'),
    address: '',
    HZYS: '',
  }
}

export function detailPayloadOf(form: ListingForm): Record<'room' | 'info' | 'rent', Values> {
  const home = isHome(form)
  const own = names(`${home ? 'YZXM YZSJ' : 'XM SJ_price ZJ_price'} SJ ZJ MJ YZSFZ BQ`)
  const [room, info] = [{ BQ: '', ...take(form, own, write) }, take(form, infoFields, write)]
  const { FWSS = '', JJ = '', JD = '', ...rent } = take(form, rentFields, write)
  return home
    ? { room, info, rent: { ...rent, FWSS, JJ, JD } }
    : { room: { ...room, ...storedUnitPrice(form), ...info }, info, rent }
}

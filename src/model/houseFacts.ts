/** Reads facts such as price, area and district from listings and projects, and formats them. The price and area of a
 *  shop or an office are in its field `business`. */
import type { Id } from './answer'
import type { Project } from './project'
import type { BusinessInfo, Listing } from './room'

export type Facts = Pick<Listing, 'LRLX' | 'JYLX'> & Partial<Listing>

export interface Price {
  /** In 万元 for a sale, in 元 a month for a rent. */
  amount?: Id
  isSale: boolean
  /** In 元, only for sales. */
  perSquare?: number
}

/** A price or an area of 0 means "not entered". */
const given = (value?: Id | null): Id | undefined => (value && value !== '0' ? value : undefined)

export const isHome = ({ LRLX }: Pick<Listing, 'LRLX'>) => LRLX === '住宅'

/** Some answers send an empty list for "no agency". */
export const isPublishedByOwner = ({ mechanism }: Pick<Listing, 'mechanism'>) => !mechanism || Array.isArray(mechanism)

/** Some answers nest the values of a shop or an office one level deeper. */
export const businessOf = ({ business }: Facts): BusinessInfo => business?.business_info ?? business ?? {}

/** The price per m². For a sale: in 元, from a `total` in 万元. For a rent: in 元 a day, from a `total` in 元 a month. */
export const perSquareMetre = (total: unknown, area: unknown, isSale: boolean): number =>
  isSale ? (10_000 * Number(total)) / Number(area) : Number(total) / Number(area) / 30

export const areaOf = (listing: Facts): Id | undefined => given(isHome(listing) ? listing.MJ : businessOf(listing).MJ)

export function priceOf(listing: Facts): Price {
  const isSale = listing.JYLX === '出售'
  const { SJ_price, ZJ_price } = businessOf(listing)
  const [sale, rent] = isHome(listing) ? [listing.SJ, listing.ZJ] : [SJ_price, ZJ_price]
  const amount = given(isSale ? sale : rent)
  const perSquare = perSquareMetre(amount, areaOf(listing), isSale)
  return { isSale, amount, perSquare: isSale && perSquare > 0 ? perSquare : undefined }
}

export const tagsOf = (text?: string | null, most = Infinity): string[] =>
  (text ?? '').split(/[、,]/).filter(Boolean).slice(0, most)

/** The district in "province-city-district". */
export const districtOf = (place?: Pick<Project, 'SSCQ'> | null): string => place?.SSCQ?.split('-')[2] ?? ''

const joined = (parts: unknown[], by: string) => parts.filter(Boolean).join(by)

export function factsLine(listing: Facts): string {
  const { HX, LRLX, JYLX, room } = listing
  const area = areaOf(listing)
  const size = area && `${area}㎡`
  const place = joined([districtOf(room), room?.LPMC], ' ')
  return isHome(listing) ? joined([HX, size, place], '/') : joined([size, room?.LPMC, LRLX, JYLX], ' ')
}

export function shortFacts(listing: Facts): string {
  const area = areaOf(listing)
  return joined([isHome(listing) && listing.HX, area && `${area}m²`], ' ')
}

export const heatText = (heat?: number): string =>
  !heat ? '0' : heat > 10000 ? `${(heat / 10000).toFixed(1)}万` : String(heat)

/** Two decimals, or none for a whole number. */
export const trimTrailingZeros = (figure: number): string =>
  Number.isFinite(figure) ? figure.toFixed(2).replace(/\.00$/, '') : '-'

/** The price per m², in 元. The rent of a home is given per m² and day, that of a shop or an office per m² and month. */
export function formatOnePrice(listing: Facts): string {
  if (!isHome(listing)) return trimTrailingZeros(Number(given(businessOf(listing).DJ_price)))
  const { amount, isSale } = priceOf(listing)
  return trimTrailingZeros(perSquareMetre(amount, areaOf(listing), isSale))
}

/** An amount in 元, rounded, with a fitting unit: 23456 gives `{ num: '2.35', unit: '万元' }`. */
export function handleMoney(amount?: Id | null): { num: string; unit: string } {
  let value = Number(amount)
  if (!value) return { num: '', unit: '' }
  for (const unit of ['元', '万元', '亿', '兆', '京', '垓', '杼']) {
    if (Math.abs(value) < 10000) return { num: value.toFixed(2), unit }
    value = Math.trunc(value) / 10000
  }
  return { num: value.toFixed(2), unit: '' }
}

/** "3-2-1" as 3室2厅1卫. */
export const layoutText = (counts?: string): string =>
  (counts ? counts.split('-') : [])
    .slice(0, 3)
    .map((count, at) => count + '室厅卫'[at])
    .join('')

/** "思明区-湖滨" */
export const regionText = (place?: Pick<Project, 'SSCQ' | 'SSSQ'> | null): string =>
  joined([districtOf(place), place?.SSSQ], '-')

/** The keys of pictures or videos, from a list or from a text joined by "|-=-|". */
export const picturesOf = (stored: unknown): string[] =>
  (Array.isArray(stored) ? stored : String(stored ?? '').split('|-=-|')).filter(Boolean)

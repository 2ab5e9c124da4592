/** Facts about projects, and the fields and options of their forms. */
import { readTime } from '@/utils/dates'
import { listFrom } from '@/utils/untrustedRecord'
import type { Id } from './answer'
import { perSquareMetre, trimTrailingZeros } from './houseFacts'
import type { HouseType, PlotInfo, RecommendedUnit, SalesActivity } from './project'

export const photoFields = ['XQ_DMZP', 'XQ_WLMZP', 'XQ_YLZP', 'XQ_LDZP', 'XQ_PTZP'] as const
export const infoFields = 'ZDMJ JJMJ LHL RJL RCFL SFFB DSCWS DXCWS CWPB WYF TCFWF KFQY WYGS WYDH XQSS'.split(' ')
export const lifeFields = 'YDLX YSLX SFYRQ RQF SFYRS RSF ZSF SFYZS GNFY GNLX'.split(' ')
export const buildingFields =
  'LDMC XZDZ DYH LCDS LCDX SH SFYDT DTS THBL JCND CQNX TJYT JYQS WYLX JSLX JZJG XWSS TSLC'.split(' ')
export const facilityTypes = ['医疗', '教育', '生活', '交通']
export const orientations = ['东', '东南', '南', '西南', '西', '西北', '北', '东北']

const facilityCodes = new Map(Object.entries({ JT: '交通', JY: '教育', YL: '医疗', SH: '生活', XX: '项目' }))
/** Some records store a code in place of the type's name. */
export const facilityType = (type: string): string => facilityCodes.get(type) ?? type

/** Separates the entries of a joined text. The address of a video's still picture can end with options, such as
 *  ",t_1000,f_jpg". The commas before these options are no separators. */
const JOINT = /、|\|-=-\||,(?![a-z]{1,2}_[a-z\d]+(?:,|$))/

/** Tags, names and keys are stored as a list, as JSON text or joined. */
export function entriesOf(stored: unknown): string[] {
  if (Array.isArray(stored)) return stored.filter(Boolean).map(String)
  const text = String(stored ?? '')
  return text.startsWith('[') ? entriesOf(listFrom(text)) : text.split(JOINT).filter(Boolean)
}

/** Some forms store 1 and 0, others "是" and "否". */
export function yesOrNo<T>(stored: unknown, yes: T, no: T): T | '' {
  if (['1', '是', '有'].includes(String(stored))) return yes
  return ['0', '否', '无', '不是'].includes(String(stored)) ? no : ''
}

/** Puts the facts that some forms store as 1 and 0 into words. */
export function inWords<T extends Record<string, unknown>>(facts: T): T {
  const words = ['RCFL', 'SFFB', 'SFYRQ', 'SFYRS', 'SFYZS'].map((name) => [name, yesOrNo(facts[name], '是', '否')])
  return { ...facts, ...Object.fromEntries(words) }
}

/** Parking spaces for each household. */
export function parkingRatio(info: PlotInfo | undefined, households: unknown): string {
  const ratio = (Number(info?.DSCWS ?? 0) + Number(info?.DXCWS ?? 0)) / Number(households)
  return ratio && Number.isFinite(ratio) ? `1:${trimTrailingZeros(ratio)}` : ''
}

type Place = { lat?: Id; lng?: Id }
const EARTH = 6378.137
const radians = (degrees?: Id) => (Number(degrees) * Math.PI) / 180

/** The distance in km, in a straight line. */
export function getDistance(from: Place, to: Place): number {
  const half = (name: keyof Place) => Math.sin((radians(from[name]) - radians(to[name])) / 2) ** 2
  const chord = Math.sqrt(half('lat') + Math.cos(radians(from.lat)) * Math.cos(radians(to.lat)) * half('lng'))
  return Math.round(2 * Math.asin(chord) * EARTH * 10_000) / 10_000
}

export const NOT_STARTED = -1
const ENDED = -2

/** The full days left to sign up for an activity, at least 1. `NOT_STARTED` before the activity begins, `ENDED` after
 *  its end. */
export function formatDay({ active_start = '', active_end = '' }: Partial<SalesActivity>, now = Date.now()): number {
  if (readTime(active_start) > now) return NOT_STARTED
  const left = (readTime(active_end) - now) / 86_400_000
  return left >= 0 ? Math.max(1, Math.floor(left)) : ENDED
}

/** The unit price for a total in 万元. */
export const formatUnitPrice = (total?: Id, area?: Id): string =>
  `${trimTrailingZeros(perSquareMetre(total, area, true))}元/㎡`

export const formatTitle = ({ LDH, DYH, FH }: RecommendedUnit): string => `${LDH}号楼-${DYH}单元-${FH}`

/** "2室/3室" */
export const formatHX = (types: readonly Pick<HouseType, 'HXMC'>[] = []): string =>
  [...new Set(types.map(({ HXMC }) => Number.parseInt(HXMC ?? '')))]
    .filter(Number.isFinite)
    .toSorted((a, b) => a - b)
    .map((rooms) => `${rooms}室`)
    .join('/')

/** "03.01至03.31" */
export const periodText = (period?: string): string =>
  [...(period ?? '').matchAll(/\d{4}-(\d\d)-(\d\d)/g)].map(([, month, day]) => `${month}.${day}`).join('至')

export function priceRange(prices: readonly (Id | undefined)[]): string {
  const given = prices.map(Number).filter(Boolean)
  return given.length ? `${Math.max(...given)}-${Math.min(...given)}` : ''
}

/** "2-4" becomes 2梯4户. */
export const liftsText = (ratio?: string): string => (ratio ?? '').replace(/^(\d+)-(\d+)$/, '$1梯$2户')

export function heightClass(floors?: Id): string {
  if (!Number(floors)) return ''
  return Number(floors) <= 3 ? '低层' : Number(floors) <= 9 ? '中层' : '高层'
}

/** The text of a question without its closing question mark or full stop: the callers add a question mark. */
export const withoutQuestionMark = (content = '') => content.replace(/(^|[^?？。])[?？。]+$/, '$1')

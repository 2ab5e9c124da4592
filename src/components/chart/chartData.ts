/** The data that pages pass to a chart. */
export type ChartType = 'line' | 'ring' | 'pie' | 'column' | 'bar'

/** Servers send some figures as text. */
type Figure = number | string | null | undefined

export interface Slice {
  name: string
  value: Figure
  labelShow?: boolean
}

export interface ChartData {
  categories?: readonly string[]
  /** One value for each category. A ring or a pie has a single series, with a slice for each value. */
  series: readonly { name?: string; data: readonly (Figure | Slice)[] }[]
}

export const isRound = (type: ChartType): boolean => type === 'ring' || type === 'pie'

/** Undefined for a missing or wrong figure. */
export function figureOf(point: Figure | Slice): number | undefined {
  const given = point && typeof point === 'object' ? point.value : point
  const figure = given === null || given === '' ? NaN : Number(given)
  return Number.isFinite(figure) ? figure : undefined
}

export const categoriesOf = ({ categories }: ChartData): string[] =>
  Array.isArray(categories) ? categories.map(String) : []

export const slicesOf = (data: ChartData) =>
  (data.series?.[0]?.data ?? []).map((point, at) => ({
    name: categoriesOf(data)[at] ?? '',
    ...(typeof point === 'object' && point),
    value: figureOf(point) ?? 0,
  }))

/** Describes an error in the chart's input for the debug log. The chart is drawn anyway. */
export function faultOf(type: string, { series, categories }: ChartData): string | undefined {
  if (!['line', 'ring', 'pie', 'column', 'bar'].includes(type)) return `unknown chart type ${type}`
  if (!series) return 'data 参数中缺少 series 字段'
  if (categories === undefined) return undefined
  if (!Array.isArray(categories)) return 'data 参数中 categories 字段须为数组'
  return categories.every((one) => typeof one === 'string')
    ? undefined
    : 'data 参数中 categories 字段内元素须均为字符串'
}

/** One of six colours, then lighter and lighter tints of these. */
export function seriesColour(at: number): string {
  const hex = token(`chart-${(at % 6) + 1}`)
  const strength = 0.55 ** Math.floor(at / 6)
  const channels = [1, 3, 5].map((from) => Math.round(255 - (255 - parseInt(hex.slice(from, from + 2), 16)) * strength))
  return `rgb(${channels.join()})`
}

export const token = (name: string): string =>
  getComputedStyle(document.documentElement).getPropertyValue(`--q-${name}`).trim()

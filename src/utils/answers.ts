import { NoAnswer, PlatformError } from '@/platform/failure'

/** Lists come in several forms; this reads them all. */
interface AnyPage {
  data?: unknown
  list?: unknown
  meta?: { current_page?: number; last_page?: number }
  current_page?: number
  last_page?: number
  page?: number
  pages?: number
}

const asPage = (value: unknown) => (value && typeof value === 'object' ? (value as AnyPage) : {})

/** The rows of an answer, and whether they are the last ones. Without page counts only an empty page is the last: a
 *  server may have a page size of its own, or leave out what has been deleted. */
export function readPage<T>(answer: unknown): { rows: T[]; last: boolean } {
  const outer = asPage(answer)
  const inner = asPage(outer.data)
  const rows = [answer, outer.data, outer.list, inner.data, inner.list].find(Array.isArray) as T[] | undefined
  // An answer without a list, an error page for example, is no empty list.
  if (!rows) throw new TypeError('the answer holds no list')
  const place = [outer.meta, outer, inner].find((one) => one?.last_page || (one as AnyPage | undefined)?.pages) as
    AnyPage | undefined
  const [at, end] = [place?.current_page ?? place?.page, place?.last_page ?? place?.pages]
  return { rows, last: !rows.length || (at !== undefined && end !== undefined && at >= end) }
}

/** What a failed call says; empty when the whole answer came back, as its message has been shown then. */
export function failureText(failure: unknown): string {
  const { message, msg } = (failure ?? {}) as { message?: string; msg?: string }
  return message ?? msg ?? ''
}

/** An item lies in `data`, or is the answer itself. */
export function itemOf<T extends { uuid: string }>(answer: { data?: T }): T | undefined {
  return [answer.data, answer as unknown as T].find((one) => one?.uuid)
}

export const UNAVAILABLE = '服务暂不可用，请稍后再试'

const statuses = new WeakMap<object, number>()

/** The body of a refusal has no status of its own: the client notes the one that it came with. */
export function noteStatus(failure: unknown, status: number): void {
  if (failure && typeof failure === 'object') statuses.set(failure, status)
}
export const statusOf = (failure: unknown): number | undefined =>
  (failure as { statusCode?: number } | undefined)?.statusCode ?? statuses.get(failure as object)
export const isMissing = (failure: unknown): boolean => statusOf(failure) === 404

/** After a login, a password or a pause the same question may be answered. */
const PASSING = [401, 408, 428, 429, 460, 461]

export interface Trouble {
  offline?: boolean
  /** Asking again can't help. */
  final?: boolean
  text?: string
}

/** What a toast says of it: the page's own words, unless no server of ours has answered or they blame the network
 *  for what one has refused. */
export function toldAs(own: string, failure: unknown): string {
  const { offline, text } = troubleOf(failure)
  if (offline) return '网络连接失败，请稍后再试'
  return text && (text === UNAVAILABLE || own.startsWith('网络')) ? text : own
}

/** What a page says in place of something that failed to load. */
export function troubleOf(failure: unknown): Trouble {
  if (!failure || failure instanceof NoAnswer) return { offline: true }
  const known = failure instanceof PlatformError
  const status = statusOf(failure) ?? (known ? failure.code : 500)
  const answer = (failure as { data?: unknown } | undefined)?.data ?? failure
  // An error without words for people is a fault of the answer, or of this app.
  const text = failure instanceof Error && !(known && failure.message !== failure.errMsg) ? '' : failureText(answer)
  return { final: status >= 400 && status < 500 && !PASSING.includes(status), text: text || UNAVAILABLE }
}

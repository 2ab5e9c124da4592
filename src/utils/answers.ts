import { NO_CONNECTION, NoAnswer, PlatformError } from '@/platform/failure'

/** A list answer in any of its forms. */
interface AnyPage {
  data?: unknown
  list?: unknown
  meta?: { current_page?: number; last_page?: number }
  current_page?: number
  last_page?: number
  page?: number
  pages?: number
  message?: string
}

const asPage = (value: unknown) => Object(value) as AnyPage

/** Without page counts only an empty page is the last, not a short one. */
export function readPage<T>(answer: unknown): { rows: T[]; last: boolean } {
  const outer = asPage(answer)
  const inner = asPage(outer.data)
  // A successful answer may leave an empty list out.
  const none = outer.message === 'success' && []
  const rows = [answer, outer.data, outer.list, inner.data, inner.list, none].find(Array.isArray) as T[] | undefined
  // Any other answer without a list, such as an error page, is a failure and not an empty list.
  if (!rows) throw new TypeError('the answer holds no list')
  const { current_page, last_page, page = current_page, pages = last_page } = { ...inner, ...outer, ...outer.meta }
  return { rows, last: !rows.length || page! >= pages! }
}

/** If the API client rejects with the whole answer, as after status 403, pass `failure.data`. */
export function failureText(failure: unknown): string {
  const { message, msg } = (failure ?? {}) as { message?: string; msg?: string }
  return message || msg || ''
}

/** The server's names of its two limits for SMS codes, and the texts for users. */
const smsLimits = {
  触发小时级流控: '获取验证码次数过多，请一小时之后再试！',
  触发天级流控: '获取验证码次数过多，请明天再试！',
}
export const smsLimit = (message = ''): string | undefined =>
  Object.entries(smsLimits).find(([name]) => message.includes(name))?.[1]

/** Some answers hold the item in `data`, others are the item. */
export function itemOf<T extends { uuid: string }>(answer: { data?: T }): T | undefined {
  return [answer.data, answer as unknown as T].find((one) => one?.uuid)
}

export const UNAVAILABLE = '服务暂不可用，请稍后再试'

const statuses = new WeakMap<object, number>()

/** Remembers the HTTP status of a refusal, whose body doesn't contain it. */
export function noteStatus(failure: unknown, status: number): void {
  if (failure && typeof failure === 'object') statuses.set(failure, status)
}
export const statusOf = (failure: unknown): number | undefined =>
  (failure as { statusCode?: number } | undefined)?.statusCode ?? statuses.get(failure as object)
export const isMissing = (failure: unknown): boolean => statusOf(failure) === 404

/** Refusals (4xx) after which a retry may succeed, for example because the user has logged in. */
const PASSING = [401, 408, 428, 429, 460, 461]

export interface Trouble {
  offline?: boolean
  /** A retry can't help. */
  final?: boolean
  text?: string
}

/** Returns the text to show after a failure: the page's `own` text, or the server's reason if `own` is `true`. If the
 *  server can't be reached or gives no reason, it is a general text. */
export function toastFor(own: string | true, failure: unknown): string {
  const { offline, text = UNAVAILABLE } = troubleOf(failure)
  if (offline) return NO_CONNECTION
  return own === true || text === UNAVAILABLE ? text : own
}

/** Why a request has failed, with a text for the user. */
export function troubleOf(failure: unknown): Trouble {
  if (!failure || failure instanceof NoAnswer) return { offline: true }
  const fromPlatform = failure instanceof PlatformError
  const status = statusOf(failure) ?? (fromPlatform ? failure.code : 500)
  const answer = (failure as { data?: unknown } | undefined)?.data ?? failure
  // The message of an `Error` is for developers. A refusal by the server is no `Error`.
  const text = fromPlatform ? failure.userText : failure instanceof Error ? '' : failureText(answer)
  return { final: status >= 400 && status < 500 && !PASSING.includes(status), text: text || UNAVAILABLE }
}

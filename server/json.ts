/** Helpers for what callers send, which can be JSON of any shape. */
import type { Bag } from '../src/api/endpoint'
import { phoneOf } from '../src/utils/written'
import { refuse } from './refusal'

export function parsed(text: unknown): unknown {
  try {
    return JSON.parse(String(text))
  } catch {
    return undefined
  }
}

export const listOf = <T = unknown>(value: unknown): T[] => (Array.isArray(value) ? value : [])

export const isRecord = (value: unknown): value is Bag => !!value && typeof value === 'object' && !Array.isArray(value)

export const recordOf = (value: unknown): Bag => (isRecord(value) ? value : {})

/** The most entries that a sent list or record may have. A longer list could block the server, which may look up each
 *  entry among all records. */
const MOST_ENTRIES = 10_000

/** Whether received data is safe to work with. `String(value)` can throw, for example, if an object has a field named
 *  "toString", or if lists are nested very deeply. */
export function isSound(value: unknown, depth = 16): boolean {
  if (!value || typeof value !== 'object') return true
  const members = Object.entries(value)
  return (
    depth > 0 &&
    members.length <= MOST_ENTRIES &&
    members.every(([name, member]) => !(name in Object.prototype) && isSound(member, depth - 1))
  )
}

/** The fields in which `withPlainPhones` normalises phone numbers. `SJ` is a phone number on shops and offices, but a
 *  price on homes. `phoneOf` leaves prices unchanged. */
const PHONES = /phone$|^(YZSJ|SJ|LXDH|SPRSJ|contact_information)$/i

export function withPlainPhones<T>(value: T, name = ''): T {
  if (typeof value === 'string') return (PHONES.test(name) ? phoneOf(value) : value) as T
  if (Array.isArray(value)) return value.map((one: unknown) => withPlainPhones(one, name)) as T
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, one]) => [key, withPlainPhones(one, key)])) as T
}

/** The fields with uploads that other people see. */
const uploads =
  `avatar background cover images img file attachments highlights business_license porxy_book lp_card_front
  lp_card_reverse operator_card_front operator_card_reverse HTFJ HXT SFZJ SNT SWT WYDZ YZSFZ ZGZJ ZZZS XQ_DMZP XQ_LDZP
  XQ_PTZP XQ_SP XQ_SP_image XQ_WLMZP XQ_YLZP`.split(/\s+/)

/** Removes the host from an address below `/oss/`, so that it leads to this back end. */
function ownUpload(address: unknown): unknown {
  if (Array.isArray(address)) return address.map(ownUpload)
  if (typeof address !== 'string') return address
  const keys = address.split(/(,|\|-=-\|)/).map((key) => key.replace(/^(https?:)?\/\/[^/]+(?=\/oss\/)/, ''))
  return keys.every((key) => /^\/?(?!\/)[^\\:\t\r\n]*$/.test(key))
    ? keys.join('')
    : refuse(422, '请上传图片或文件，不要使用外部链接')
}

/** Refuses pictures, videos and documents on other hosts, since these would learn who opens them, and when. */
export const withOwnUploads = (sent: Bag): Bag =>
  Object.fromEntries(
    Object.entries(sent).map(([name, value]) => [name, uploads.includes(name) ? ownUpload(value) : value]),
  )

/** Keeps the pictures and videos of other hosts out of HTML. With `&#61;` in place of the "=", `src` and `poster` are no
 *  attributes any more. Texts and links that contain "src=" still look and work the same. */
export const ownSources = (html: string): string =>
  html
    .replace(/( (?:src|poster)=")(?:https?:)?\/\/[^/"]+(?=\/oss\/)/gi, '$1')
    .replace(/((?:src|poster)\s*)=(?!\s*["']?\/(?:oss|static)\/)/gi, '$1&#61;')

/** Looks up a key that comes from a request. Unlike `table[key]`, it finds no inherited properties such as
 *  "constructor". */
export const entryOf = <T>(table: Readonly<Record<string, T>>, key: string | number): T | undefined =>
  Object.hasOwn(table, key) ? table[key] : undefined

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

/** Refuses pictures on other hosts, since these would learn who views the pictures, and when. */
function ownPicture(picture: unknown): unknown {
  if (Array.isArray(picture)) return picture.map(ownPicture)
  if (typeof picture !== 'string') return picture
  const keys = picture.split(',').map((key) => key.replace(/^(https?:)?\/\/[^/]+(?=\/oss\/)/, ''))
  return keys.every((key) => /^\/?(?!\/)[^\\:\t\r\n]*$/.test(key))
    ? keys.join()
    : refuse(422, '请上传图片，不要使用外部链接')
}

export const withOwnPictures = (sent: Bag): Bag =>
  Object.fromEntries(
    Object.entries(sent).map(([name, value]) =>
      ['avatar', 'cover', 'background', 'images'].includes(name) ? [name, ownPicture(value)] : [name, value],
    ),
  )

/** Looks up a key that comes from a request. Unlike `table[key]`, it finds no inherited properties such as
 *  "constructor". */
export const entryOf = <T>(table: Readonly<Record<string, T>>, key: string | number): T | undefined =>
  Object.hasOwn(table, key) ? table[key] : undefined

export function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

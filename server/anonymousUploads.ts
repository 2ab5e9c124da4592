/** Stores copies of anonymous users' uploads under new keys, since the original keys start with the uploader's id. */
import { randomBytes } from 'node:crypto'
import { storedFiles } from './files'

/** The key of each copy, by the original key. */
export const copies = new Map<string, string>()

function copyOf(key: string): string {
  const file = storedFiles.get(key)
  if (!file) return key
  const earlier = copies.get(key)
  if (earlier) return earlier
  const copy = `unsigned/${randomBytes(18).toString('hex')}${/\.\w+$/.exec(key)?.[0] ?? ''}`
  const still = storedFiles.get(`${key}/still`)
  storedFiles.set(copy, file)
  if (still) storedFiles.set(`${copy}/still`, still)
  copies.set(key, copy)
  return copy
}

/** A watermark contains the uploader's name. */
const WATERMARK = /\?x-oss-process=image\/watermark(,[a-z]+_[\w-]*)*/gi

/** The lookbehind excludes IP addresses and ports. */
const KEY = /(?<![\w.:-])\d+\/[a-z]+\/[a-z\d]+(\.[a-z\d]+)?/gi

export const anonymised = (text: string): string => text.replace(WATERMARK, '').replace(KEY, copyOf)

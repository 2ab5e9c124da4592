/** Uploads lie in their user's folder, whose number would name an anonymous writer: what he shows lies elsewhere. */
import { randomBytes } from 'node:crypto'
import { stored } from './files'

const copies = new Map<string, string>()

function copyOf(key: string): string {
  const file = stored.get(key)
  if (!file) return key
  const known = copies.get(key)
  if (known) return known
  const copy = `unsigned/${randomBytes(18).toString('hex')}${/\.\w+$/.exec(key)?.[0] ?? ''}`
  const still = stored.get(`${key}/still`)
  stored.set(copy, file)
  if (still) stored.set(`${copy}/still`, still)
  copies.set(key, copy)
  return copy
}

/** It has the uploader's name drawn onto the picture. */
const WATERMARK = /\?x-oss-process=image\/watermark(,[a-z]+_[\w-]*)*/gi

/** The folder's number. One that ends a host, as in an address or a port, is none. */
const KEY = /(?<![\w.:-])\d+\/[a-z]+\/[a-z\d]+(\.[a-z\d]+)?/gi

/** A key, or a text with addresses of uploads in it. */
export const unsigned = (text: string): string => text.replace(WATERMARK, '').replace(KEY, copyOf)

/** Draws a text into a picture's corner if the picture's address asks for it with
 *  "?x-oss-process=image/watermark,text_…,color_…,size_…,shadow_…". */
import sharp from 'sharp'
import { escapeHtml } from '../src/utils/escapeHtml'
import type { StoredFile } from './data/pictures'

// Its cache would hold the memory of the last uploaded photos, up to 1.5 GB for each.
sharp.cache(false)

/** On a picture wider than this, the text grows with the width. */
const USUAL_WIDTH = 750
/** A picture with more pixels gets no watermark: drawing it could use up the memory. */
export const MOST_POINTS = 64_000_000
/** Pictures with a longer side are made smaller. */
export const LONGEST_SIDE = 4096
/** Long screenshots may be longer, with as many pixels as a photo: otherwise their text would be unreadable. WebP allows
 *  no side of more than 16383 pixels. */
export const longestSide = (width: number, height: number): number =>
  height > 4 * width ? Math.min(16_383, Math.round(LONGEST_SIDE * Math.sqrt((0.75 * height) / width))) : LONGEST_SIDE

/** The first bytes of a JPEG, PNG or WebP. Other uploads are never drawn: rendering a small but malicious SVG can take
 *  hours. */
const PHOTO = /^(\xff\xd8\xff|\x89PNG|RIFF....WEBP)/s
export const isPhoto = (body: Uint8Array): boolean => PHOTO.test(Buffer.from(body.subarray(0, 12)).toString('latin1'))

async function draw({ body }: StoredFile, asked: Record<string, string | undefined>): Promise<StoredFile> {
  const text = Buffer.from(asked.text ?? '', 'base64url')
    .toString()
    .slice(0, 64)
  const colour = /^[\da-f]{6}$/i.test(asked.color ?? '') ? asked.color : '000000'
  const picture = sharp(body, { limitInputPixels: MOST_POINTS }).autoOrient()
  const whole = (await picture.metadata()).autoOrient
  const share = Math.min(1, longestSide(whole.width, whole.height) / Math.max(whole.width, whole.height))
  const [width, height] = [whole.width, whole.height].map((side) => Math.max(1, Math.round(side * share))) as [
    number,
    number,
  ]
  const size = Math.min(Number(asked.size) || 40, 200) * Math.max(1, width / USUAL_WIDTH)
  const line = (shift: number, paint: string) =>
    `<text x="${width - size / 2 + shift}" y="${height - size * 0.7 + shift}" ${paint}>${escapeHtml(text)}</text>`
  const mark =
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" font-size="${size}" ` +
    `font-family="Noto Sans CJK SC, PingFang SC, sans-serif" text-anchor="end">` +
    `${line(size / 16, `opacity="${(Number(asked.shadow) || 0) / 100}"`)}${line(0, `fill="#${colour}"`)}</svg>`
  const marked = await picture
    .resize(width, height, { fit: 'fill' })
    .composite([{ input: Buffer.from(mark) }])
    .webp({ quality: 85, effort: 2 })
    .toBuffer()
  return { body: new Uint8Array(marked), type: 'image/webp' }
}

/** The last watermarked version of each file. */
const drawn = new WeakMap<StoredFile, { process: string; marked: Promise<StoredFile> }>()
const waiting = { upload: [] as (() => Promise<void>)[], watermark: [] as (() => Promise<void>)[] }
let isDrawing = false

/** Draws one picture at a time: several large ones would occupy all threads, and no file could be read meanwhile. */
export function drawInTurn<T>(purpose: keyof typeof waiting, work: () => Promise<T>): Promise<T> {
  const done = new Promise<T>((resolve, reject) => waiting[purpose].push(() => work().then(resolve, reject)))
  void drawAll()
  return done
}

/** Uploads come first, so that a flood of requests for watermarks can't hold them up. */
const nextWaiting = () => waiting.upload.pop() ?? waiting.watermark.pop()

async function drawAll(): Promise<void> {
  if (isDrawing) return
  isDrawing = true
  for (let next = nextWaiting(); next; next = nextWaiting()) await next()
  isDrawing = false
}

export async function watermarked(file: StoredFile, process = ''): Promise<StoredFile> {
  const [action, ...members] = process.split(',')
  if (action !== 'image/watermark' || !isPhoto(file.body)) return file
  const earlier = drawn.get(file)
  if (earlier?.process === process) return earlier.marked
  const asked = Object.fromEntries(members.map((member) => member.split(/_(.*)/s)))
  const marked = drawInTurn('watermark', () => draw(file, asked)).catch(() => file)
  drawn.set(file, { process, marked })
  return marked
}

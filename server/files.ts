/** Serves uploads, sample files, and sample pictures that the server draws itself. */
import { randomUUID } from 'node:crypto'
import { Hono } from 'hono'
import { decoded } from '../src/platform/query'
import { samplePicture, type StoredFile } from './data/pictures'
import { watermarked } from './watermark'

export const storedFiles = new Map<string, StoredFile>()

/** Removes a file, and the still picture of a video. */
export function removeFile(key: string): void {
  storedFiles.delete(key)
  storedFiles.delete(`${key}/still`)
}

/** The part of a file that a video player asks for by its `Range` header. */
function requested(range: string | undefined, length: number): { from: number; to: number } | undefined {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(range ?? '') ?? []
  if (!first && !last) return undefined
  const from = first ? Number(first) : Math.max(0, length - Number(last))
  const to = first && last ? Math.min(Number(last), length - 1) : length - 1
  return from <= to ? { from, to } : undefined
}

const tags = new WeakMap<StoredFile, string>()
function tagOf(file: StoredFile): string {
  const tag = tags.get(file) ?? `"${randomUUID()}"`
  tags.set(file, tag)
  return tag
}

const stillOf = async (key: string) =>
  storedFiles.get(`${key}/still`) ?? (await samplePicture(key.replace(/\.mp4$/, '.jpg')))

export const files = new Hono()

/** The document on the app's document page. */
files.get('/1.pdf', async (context) =>
  context.body((await samplePicture('收房工具与步骤.pdf'))!.body, 200, { 'content-type': 'application/pdf' }),
)

/** The video of the sample community. */
files.get('/video/video_3.mp4', (context) => context.redirect('/oss/seed/clip-estate.mp4'))

files.get('/oss/*', async (context) => {
  const key = decoded(new URL(context.req.url).pathname.slice('/oss/'.length)).replace(/\/yasuo$/, '')
  const process = context.req.query('x-oss-process')
  const found = process?.startsWith('video/snapshot')
    ? await stillOf(key)
    : (storedFiles.get(key) ?? (await samplePicture(key)))
  if (!found) return context.notFound()
  const upload = storedFiles.get(key)
  const etag = upload && tagOf(upload)
  if (etag && context.req.header('if-none-match') === etag) return context.body(null, 304, { etag })
  const file = await watermarked(found, process)
  const part = requested(context.req.header('range'), file.body.length)
  const shown = /^(image|video|audio)\//.test(file.type)
  return new Response(part ? file.body.subarray(part.from, part.to + 1) : file.body, {
    status: part ? 206 : 200,
    headers: {
      'content-type': file.type,
      'accept-ranges': 'bytes',
      ...(part && { 'content-range': `bytes ${part.from}-${part.to}/${file.body.length}` }),
      // Documents are downloaded. They must not run in the app's origin.
      ...(!shown && { 'content-disposition': 'attachment' }),
      'x-content-type-options': 'nosniff',
      // The browser asks for an upload each time. Otherwise its author would still see it after a restart, which deletes
      // all uploads.
      ...(etag ? { 'cache-control': 'private, no-cache', etag } : { 'cache-control': 'private, max-age=86400' }),
      // An SVG that is opened directly runs no script and loads nothing.
      'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; img-src data:; form-action 'none'",
    },
  })
})

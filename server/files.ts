/** The image host: stored uploads, and pictures drawn from their key. */
import { Hono } from 'hono'
import { picture } from './data/pictures'

export interface StoredFile {
  body: Uint8Array<ArrayBuffer>
  type: string
}
export const stored = new Map<string, StoredFile>()

export const files = new Hono()

files.get('/oss/*', (context) => {
  const key = decodeURIComponent(new URL(context.req.url).pathname.slice('/oss/'.length)).replace(/\/yasuo$/, '')
  const file = stored.get(key) ?? picture(key)
  if (!file) return context.notFound()
  return new Response(file.body, {
    headers: {
      'content-type': file.type,
      'cache-control': 'public, max-age=86400',
      // A drawing that is opened directly runs no script.
      'content-security-policy': "default-src 'none'; style-src 'unsafe-inline'; img-src data:",
    },
  })
})

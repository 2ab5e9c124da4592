/** Serves the built scripts and styles in compressed form. Each is compressed once, since a changed file gets a new
 *  name. */
import type { MiddlewareHandler } from 'hono'
import { readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'

export function zippedAssets(root: string): MiddlewareHandler {
  const zipped = new Map<string, Uint8Array<ArrayBuffer>>()
  return async (context, next) => {
    const name = basename(context.req.path)
    if (!/\.(js|css)$/.test(name) || !context.req.header('accept-encoding')?.includes('gzip')) return next()
    const body = zipped.get(name) ?? (await readFile(join(root, 'assets', name)).then(promisify(gzip), () => undefined))
    if (!body) return next()
    zipped.set(name, body)
    return context.body(body, 200, {
      'content-type': `text/${name.endsWith('.css') ? 'css' : 'javascript'}; charset=utf-8`,
      'content-encoding': 'gzip',
      vary: 'accept-encoding',
    })
  }
}

/** Serves the whole back end and the app itself on one port. */
import './clock'
import { getRequestListener, type HttpBindings } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { cors } from 'hono/cors'
import { createServer, type Server } from 'node:http'
import { relative } from 'node:path'
import { BROKEN, dispatch, Refusal } from './answers'
import { contacts } from './contacts'
import { endSamples } from './data/seed'
import { disturbed } from './disturb'
import { files } from './files'
import { parsed } from './json'
import { map } from './map'
import { platform } from './platform'
import './routes'
import { takeUpgrades } from './sockets'
import { sampleAnswers } from './samples/sampleAnswers'
import { LONGEST_UPLOAD, uploads } from './uploads'
import { webPages } from './webPages'
import { zippedAssets } from './zippedAssets'

export const app = new Hono<{ Bindings: Partial<HttpBindings> }>()

app.use('*', cors())
app.onError((error, context) => {
  if (error instanceof Refusal) return context.json({ message: error.message }, error.status as 400)
  console.error(context.req.path, error)
  return context.json({ message: BROKEN }, 500)
})

/** The size limit of requests other than uploads. */
const whole = bodyLimit({
  maxSize: 2 * 1024 * 1024,
  onError: (context) => context.json({ message: '提交的内容过大' }, 413),
})

app.on('ALL', ['/app/v2/*', '/api/*'], whole, async (context) => {
  const url = new URL(context.req.url)
  const path = url.pathname.replace(/^\/app\/v2/, '')
  const call = () =>
    context.req.text().then((body) =>
      dispatch({
        method: context.req.method,
        path,
        query: Object.fromEntries(url.searchParams),
        body: parsed(body),
        authorization: context.req.header('authorization'),
        address: context.env?.incoming?.socket.remoteAddress,
        identity: context.req.header('x-identity'),
        key: context.req.header('idempotency-key'),
        openedFor: context.req.header('x-opened-for'),
        platform: context.req.header('x-platform'),
      }),
    )
  const { status, body } = await disturbed(context.req.header('x-disturb'), path, call)
  return new Response(JSON.stringify(body ?? null), {
    status,
    headers: { 'content-type': 'application/json; charset=utf-8', 'cache-control': 'no-store' },
  })
})

app.route('/', files)
app.route('/', uploads)
app.route('/', map)
app.route('/', contacts)
app.route('/', sampleAnswers)
app.route('/', webPages)
app.use('/_platform/*', whole)
app.route('/', platform)

/** Serves the built app. `npm run dev` uses the bundler instead. */
export function serveApp(root = 'dist') {
  app.use('*', async (context, next) => {
    await next()
    // The browser asks for `index.html` on every visit, since it names the latest scripts. Missing files (not `ok`)
    // aren't cached: a build that is still running may add them.
    const { ok, headers } = context.res
    if (headers.get('content-type')?.startsWith('text/html')) context.header('cache-control', 'no-cache')
    else if (ok && context.req.path.startsWith('/assets/'))
      context.header('cache-control', 'public, max-age=31536000, immutable')
    else if (ok && context.req.path.startsWith('/static/')) context.header('cache-control', 'public, max-age=86400')
  })
  app.get('/assets/:file', zippedAssets(root))
  app.use('*', serveStatic({ root: relative(process.cwd(), root) }))
}

/** `isOthers` returns true if another listener handles the WebSockets with this protocol. In `npm run dev`, the bundler
 *  handles those of hot reload. */
export function listen(port: number, host?: string, isOthers?: (protocol: string) => boolean): Promise<Server> {
  endSamples()
  // Allows long addresses: some queries contain typed texts, and a Chinese character takes nine bytes ("%E4%BD%A0").
  const limits = { maxHeaderSize: 65536, requestTimeout: LONGEST_UPLOAD }
  const server = createServer(limits, getRequestListener(app.fetch))
  takeUpgrades(server, isOthers)
  return new Promise((resolve, reject) => {
    server.once('error', reject)
    server.listen(port, host, () => resolve(server))
  })
}

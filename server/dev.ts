/** The local back end with the bundler in front of the app: one port, hot reload. */
import { getRequestListener } from '@hono/node-server'
import { createServer } from 'node:http'
import { createServer as createBundler } from 'vite'
import { app } from './app'
import { imSignIn } from './routes/chat/imCloud'
import { takeUpgrades } from './sockets'

const port = Number(process.env.PORT ?? 8080)
const server = createServer({ maxHeaderSize: 65536 })
const bundler = await createBundler({ server: { middlewareMode: true, hmr: { server } }, appType: 'spa' })
const api = getRequestListener(app.fetch)
const own = /^\/(app\/v\d|api|oss|sts-server|_platform|v3|protocol|calc|h5|vr|downloads|chat|1\.pdf)(\/|$)/

server.on('request', (request, response) =>
  own.test(request.url ?? '') ? void api(request, response) : bundler.middlewares(request, response),
)
takeUpgrades(server, (protocol) => protocol.startsWith('vite-'))
server.listen(port, () => console.log(`\n  Quorvi  http://localhost:${port}\n  ${imSignIn}\n`))

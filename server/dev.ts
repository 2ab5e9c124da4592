/** `npm run dev`: the back end answers the requests that it has a route for. All others go to the bundler, which serves
 *  the app with hot reload. */
import type { HttpBindings } from '@hono/node-server'
import { createServer as createBundler } from 'vite'
import { port } from './port'
import { app, listen } from './app'
import { greet } from './greeting'

const server = await listen(port, undefined, (protocol) => protocol.startsWith('vite-'))
const bundler = createBundler({ server: { middlewareMode: true, hmr: { server } }, appType: 'spa' })

// The bundler itself answers the request, through `outgoing`. The promise never resolves, so that `app` doesn't send a
// second answer.
app.use('*', async ({ env }) => {
  const { incoming, outgoing } = env as HttpBindings
  const { middlewares } = await bundler
  return new Promise<never>(() => middlewares(incoming, outgoing))
})

await bundler
greet(server)

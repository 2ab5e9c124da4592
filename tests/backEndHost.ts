/** A child process in which tests run their back end. Each `Order` ends the current back end and starts a new one. This
 *  takes less processor time than a new process for each back end. */
import { readFileSync } from 'node:fs'
import type { Server } from 'node:http'
import { createRequire } from 'node:module'
import type { AddressInfo } from 'node:net'
import { basename, join } from 'node:path'
import { Script } from 'node:vm'
import './sameDay'

export interface Order {
  program: string
  settings: Record<string, string>
}

export interface Answer {
  port?: number
  error?: string
}

interface BackEnd {
  listen: (port: number) => Promise<Server>
  serveApp?: (folder?: string) => void
}

const require = createRequire(import.meta.url)
const scripts = new Map<string, Script>()
function scriptOf(program: string): Script {
  const filename = join(process.env.QUORVI_BACK_ENDS!, `${basename(program, '.ts')}.js`)
  const script =
    scripts.get(filename) ??
    new Script(`(function (exports, require, setTimeout, setInterval) {${readFileSync(filename, 'utf8')}\n})`, {
      filename,
    })
  scripts.set(filename, script)
  return script
}

let endRunning = () => {}

async function start({ program, settings }: Order): Promise<number> {
  endRunning()
  const timers: NodeJS.Timeout[] = []
  const noted =
    <How extends unknown[]>(begin: (...how: How) => NodeJS.Timeout) =>
    (...how: How) => {
      const timer = begin(...how)
      timers.push(timer)
      return timer
    }
  // Simulates a computer in another time zone, where the back end must still use China's time.
  Object.assign(process.env, { TZ: 'UTC', QUORVI_TEST: '1', QUORVI_SMS_CODE: '123456', ...settings })
  const backEnd = {} as BackEnd
  scriptOf(program).runInThisContext()(backEnd, require, noted(setTimeout), noted(setInterval))
  backEnd.serveApp?.(process.env.QUORVI_DIST)
  // This program has read its settings by now. The next program must not find them.
  for (const name of Object.keys(settings)) delete process.env[name]
  const server = await backEnd.listen(0)
  endRunning = () => {
    timers.forEach(clearTimeout)
    server.close()
    server.closeAllConnections()
  }
  return (server.address() as AddressInfo).port
}

process.on('message', (order: Order) =>
  start(order).then(
    (port) => process.send!({ port } satisfies Answer),
    (error: Error) => process.send!({ error: error.stack } satisfies Answer),
  ),
)
process.on('disconnect', () => process.exit())

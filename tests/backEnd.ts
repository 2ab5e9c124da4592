/** Starts back ends for tests. */
import { fork, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import type { Answer, Order } from './backEndHost'

let host: ChildProcess | undefined

/** Ends the back end that was started before. */
export async function startBackEnd(
  settings: Record<string, string> = {},
  program = 'server/app.ts',
): Promise<{ origin: string; stop: () => void }> {
  if (!process.env.QUORVI_BACK_ENDS) await (await import('./globalSetup')).default()
  host ??= fork('tests/backEndHost.ts', { execArgv: ['--import', 'tsx'] })
  host.send({ program, settings } satisfies Order)
  const [{ port, error }] = (await once(host, 'message')) as [Answer]
  if (error) throw new Error(error)
  const stop = () => {
    host?.kill()
    host = undefined
  }
  return { origin: `http://127.0.0.1:${port}`, stop }
}

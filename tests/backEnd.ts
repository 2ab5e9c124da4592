/** Starts a back end as a process on a free port: the local one with the built app, or another `program`. */
import { spawn } from 'node:child_process'
import { basename, join } from 'node:path'

export function startBackEnd(
  settings: Record<string, string> = {},
  program = 'server/index.ts',
): Promise<{ origin: string; stop: () => void }> {
  const bundles = process.env.QUORVI_BACK_ENDS
  const started = bundles ? [join(bundles, `${basename(program, '.ts')}.js`)] : ['--import', 'tsx', program]
  const server = spawn(process.execPath, started, {
    // A time zone other than the browser's reveals times that are read without their zone.
    env: { ...process.env, TZ: 'UTC', PORT: '0', QUORVI_TEST: '1', QUORVI_SMS_CODE: '123456', ...settings },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  const stop = () => {
    process.off('exit', stop)
    server.kill()
  }
  process.on('exit', stop)
  return new Promise((resolve, reject) => {
    server.on('exit', (code) => reject(new Error(`The back end ended with code ${code}.`)))
    server.stdout.on('data', (printed) => {
      const port = /localhost:(\d+)/.exec(String(printed))?.[1]
      if (port) resolve({ origin: `http://127.0.0.1:${port}`, stop })
    })
  })
}

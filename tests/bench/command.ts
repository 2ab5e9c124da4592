/*
 * Runs the server's start script as a child process, and times it until the address it prints
 * answers with a page that refers to built assets.
 */
import { spawn } from 'node:child_process'
import type { Bench } from './tools'

/** `npm start`, including the build of the app. */
export default async function ({ report }: Bench) {
  const started = performance.now()
  // Without npm, which Windows can't start this way.
  const command = spawn(process.execPath, ['--import', 'tsx', 'server/start.ts'], {
    env: { ...process.env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  })
  // The address is taken from the output, since `PORT` is 0 and tells nothing about the real one.
  // If the command ends before printing it, the promise rejects instead of waiting forever.
  const address = await new Promise<string>((resolve, reject) => {
    command.on('exit', (code) => reject(new Error(`npm start ended with code ${code}.`)))
    command.stdout.on('data', (printed) => {
      const found = /http:\/\/localhost:\d+/.exec(String(printed))
      if (found) resolve(found[0])
    })
  })
  try {
    const html = await (await fetch(address)).text()
    if (!html.includes('/assets/')) throw new Error('The first page is not the built app.')
    report(
      'npm start to an answering page, build included',
      `${((performance.now() - started) / 1000).toFixed(1)} s`,
      '10 s',
    )
  } finally {
    command.kill()
  }
}

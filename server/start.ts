/** `npm start`: the back end makes its samples while the app is built, and answers once both are done. */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import './port'

const build = fork('node_modules/vite/bin/vite.js', ['build', '--logLevel', 'warn'], { execArgv: [] })
build.on('exit', (code) => code === 0 || process.exit(1))
// The one message comes from vite.config.ts, when the files are written.
await Promise.all([once(build, 'message'), import('./app')])
await import('./index')

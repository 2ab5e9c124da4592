/** `npm start`: creates the sample data while the app is being built, and starts the server when both are done. */
import { fork } from 'node:child_process'
import { once } from 'node:events'
import './port'

const build = fork('node_modules/vite/bin/vite.js', ['build', '--logLevel', 'warn'], { execArgv: [] })
build.on('exit', (code) => code === 0 || process.exit(1))
// The build sends a single message, from `vite.config.ts`, when the files have been written.
await Promise.all([once(build, 'message'), import('./app')])
await import('./index')

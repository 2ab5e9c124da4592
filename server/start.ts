/** `npm start`: the back end makes its samples while the app is built, and answers once both are done. */
import { spawn } from 'node:child_process'
import { once } from 'node:events'

const command = ['node_modules/vite/bin/vite.js', 'build', '--logLevel', 'warn']
const [[code]] = await Promise.all([
  once(spawn(process.execPath, command, { stdio: 'inherit' }), 'exit'),
  import('./app'),
])
if (code !== 0) process.exit(1)
await import('./index')

/** The port of the server. If it can't be used, the process ends here with a message. */
import { once } from 'node:events'
import { createServer } from 'node:net'

export const port = Number(process.env.PORT ?? 8080)

const trial = createServer().listen(port)
await once(trial, 'listening').catch((error: NodeJS.ErrnoException) => {
  console.error(error.code === 'EADDRINUSE' ? `端口 ${port} 已被占用，请用 PORT 指定其他端口` : error)
  process.exit(1)
})
trial.close()
await once(trial, 'close')

import type { AddressInfo } from 'node:net'
import { networkInterfaces } from 'node:os'
import { listen, serveApp } from './app'
import { accounts } from './data/accounts'
import { imSignIn } from './routes/chat/imCloud'

const wished = Number(process.env.PORT ?? 8080)

serveApp(process.env.QUORVI_DIST)
const server = await listen(wished).catch((error: NodeJS.ErrnoException) => {
  console.error(error.code === 'EADDRINUSE' ? `端口 ${wished} 已被占用，请用 PORT=其他端口 npm start` : error)
  process.exit(1)
})
const { port } = server.address() as AddressInfo

/** Where a phone on the same network finds this machine. */
const nearby = Object.values(networkInterfaces())
  .flatMap((addresses) => addresses ?? [])
  .filter(({ family, internal }) => family === 'IPv4' && !internal)

console.log(`\n  Quorvi  http://localhost:${port}`)
for (const { address } of nearby) console.log(`  手机访问  http://${address}:${port}`)
console.log('')
console.log('  测试账号（验证码会打印在这里）')
for (const { phone, what } of accounts) console.log(`  ${phone}  ${what}`)
if (imSignIn) console.log(`\n  ${imSignIn}`)
console.log('')

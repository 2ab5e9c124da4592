/** Prints the addresses and test accounts when the server is ready. */
import type { AddressInfo, Server } from 'node:net'
import { networkInterfaces } from 'node:os'
import { testAccounts } from './data/testAccounts'
import { imSignIn } from './routes/chat/imCloud'

export function greet(server: Server): void {
  const { port } = server.address() as AddressInfo
  const nearby = Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .filter(({ family, internal }) => family === 'IPv4' && !internal)

  console.log(`\n  Quorvi  http://localhost:${port}`)
  for (const { address } of nearby) console.log(`  手机访问  http://${address}:${port}`)
  console.log('\n  测试账号（验证码会打印在这里）')
  for (const { phone, what } of testAccounts) console.log(`  ${phone}  ${what}`)
  if (imSignIn) console.log(`\n  ${imSignIn}`)
  console.log('')
}

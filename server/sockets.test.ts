/*
 * Runs the server on a local port and checks how it treats bad upgrades, bad frames, a flood of
 * frames and the end of an account. The tests share one server and one set of sample users, so
 * changes to a user last until the end of the run. The deactivation therefore uses an account that
 * no other test here touches.
 */
import { once } from 'node:events'
import type { Server } from 'node:http'
import { connect, type AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import * as user from '../src/api/user'
import { listen } from './app'
import { as } from './as'
import { people } from './data/people'
import { stamp } from './data/seed'
import { issueCredential, startSession } from './sessions'

let server: Server
let port: number
beforeAll(async () => {
  // Port 0 lets the system choose a free port, which is read back below.
  server = await listen(0, '127.0.0.1')
  port = (server.address() as AddressInfo).port
})
afterAll(() => void (server.closeAllConnections(), server.close()))

/**
 * Accounts count from 1, so account 12 is `people[11]`.
 */
async function opened(account: number) {
  const socket = new WebSocket(
    `ws://127.0.0.1:${port}/connect?token=${issueCredential(startSession(people[account - 1]!)).token}`,
  )
  await once(socket, 'open')
  return socket
}

it.each([
  ['//', 404],
  ['/connect?token=%', 401],
])('turns the upgrade %s away and survives the reset that follows', async (path, status) => {
  // A plain TCP socket can send the raw path and later reset the connection.
  const socket = connect(port, '127.0.0.1')
  socket.write(`GET ${path} HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n`)
  expect(String(await once(socket, 'data'))).toContain(status)
  // An unhandled socket error would end the server's process, so the new connection below shows
  // that it survived.
  socket.resetAndDestroy()
  ;(await opened(1)).close()
})

it('drops malformed frames and answers the next', async () => {
  const socket = await opened(1)
  for (const frame of ['{"serverType":1,"receiver":{"toString":1}}', '{', 'null', '{"serverType":1}'])
    socket.send(frame)
  expect(JSON.parse(String((await once(socket, 'message'))[0]))).toMatchObject({ serverType: 1 })
  socket.close()
})

it('answers one user while another sends frames without end', async () => {
  const [endless, other] = [await opened(2), await opened(3)]
  let answers = 0
  endless.on('message', () => answers++)
  // All these frames are sent before the other user's single one. Handled strictly in order, they
  // would bring about 3000 answers first.
  for (let n = 0; n < 3000; n++) endless.send('{"serverType":1001}')
  other.send('{"serverType":1001}')
  await once(other, 'message')
  expect(answers).toBeLessThan(500)
  endless.terminate()
  other.close()
})

it('ends every session and socket of a deactivated account', async () => {
  const [here, elsewhere, socket] = [as(12), as(12), await opened(12)]
  // Starts listening before the deactivation, since `once` misses an event that has already
  // happened.
  const closed = once(socket, 'close')
  people[11]!.logoff_time = stamp()
  await here(user.clearMoney)
  await here(user.logoffConfirm)
  // This session didn't ask for the deactivation, yet must end too.
  expect((await elsewhere(user.useredit, { nickname: '还在' })).status).toBe(401)
  await closed
})

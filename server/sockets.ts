/** The back end's WebSocket connections. */
import type { Server } from 'node:http'
import { WebSocketServer, type WebSocket } from 'ws'
import type { Bag } from '../src/api/endpoint'
import { isSound, parsed, recordOf } from './json'
import { Refusal } from './refusal'
import { onSessionEnd, sessionOf, type Session } from './sessions'

export interface SocketService {
  /** Returns the session of a new connection, or undefined to refuse the connection. Without `admit`, the query's
   *  `token` tells the session. */
  admit?(query: URLSearchParams): Session | undefined
  /** Called for each connection. Returns the function that handles its frames. */
  open(socket: WebSocket, session: Session): (frame: Bag) => unknown
}

const services = new Map<string, SocketService>()
export const socketAt = (path: string, service: SocketService): void => void services.set(path, service)

const byToken = (query: URLSearchParams) => sessionOf(query.get('token') ?? '')

const owners = new Map<WebSocket, Session>()
onSessionEnd((ended) => owners.forEach((session, socket) => session === ended && socket.close(1008)))

/** In bytes. The server keeps unread frames in memory, so it disconnects a client that leaves more than this unread. */
const MOST_UNREAD = 8 * 1024 * 1024
export function sendTo(socket: WebSocket, frame: object): void {
  if (socket.bufferedAmount > MOST_UNREAD) socket.terminate()
  else socket.send(JSON.stringify(frame))
}

function serve(socket: WebSocket, session: Session, service: SocketService): void {
  owners.set(socket, session)
  socket.on('close', () => owners.delete(socket))
  socket.on('error', () => socket.terminate())
  const hear = service.open(socket, session)
  socket.on('message', async (data) => {
    const frame = parsed(data)
    // A client can ignore that the connection was closed, and go on sending. Such frames are dropped.
    if (socket.readyState !== socket.OPEN || !isSound(frame)) return
    try {
      await hear(recordOf(frame))
    } catch (error) {
      console.error('socket frame', error)
    }
  })
}

/** `isOthers` returns true for the protocols that another listener on this server handles, such as hot reload. */
export function takeUpgrades(server: Server, isOthers = (_protocol: string) => false): void {
  // `allowSynchronousEvents: false` limits each connection to one message per turn of the event loop, so that a busy
  // connection doesn't hold up the others.
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 256 * 1024, allowSynchronousEvents: false })

  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy())
    if (isOthers(request.headers['sec-websocket-protocol'] ?? '')) return
    const turnAway = (status: string) => socket.end(`HTTP/1.1 ${status}\r\n\r\n`, () => socket.destroy())
    const [path = '', ...query] = (request.url ?? '').split('?')
    const service = services.get(path)
    if (!service) return turnAway('404 Not Found')
    try {
      const session = (service.admit ?? byToken)(new URLSearchParams(query.join('?')))
      if (!session) return turnAway('401 Unauthorized')
      sockets.handleUpgrade(request, socket, head, (opened) => serve(opened, session, service))
    } catch (error) {
      if (error instanceof Refusal) return turnAway('401 Unauthorized')
      console.error(`socket ${path}`, error)
      socket.destroy()
    }
  })
}

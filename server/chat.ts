/** The chat socket: one connection a user and device, JSON frames. */
import type { Server } from 'node:http'
import { WebSocketServer, type WebSocket } from 'ws'
import type { Bag } from '../src/api/endpoint'
import { BROKEN, Refusal } from './answers'
import type { User } from './data/people'
import { parsed, recordOf } from './json'
import { sessionOf } from './sessions'

interface Frame {
  serverType: number
  subData?: unknown
}
export interface Sent extends Frame {
  /** The payload, or an empty record. */
  arg: Bag
  /** A chat number; card senders write it with a capital letter. */
  to: string
}

const connected = new Map<string, Set<WebSocket>>()

/** What is returned goes back as a frame, by default of the same code. */
type Hear = (me: User, sent: Sent) => unknown
const heard = new Map<number, { hear: Hear; answer: number }>()
export const onFrame = (serverType: number, hear: Hear, answer = serverType): void =>
  void heard.set(serverType, { hear, answer })

/** Reaches every device of the user with this chat number. */
export function sendFrame(to: string, frame: Frame): void {
  connected.get(to)?.forEach((socket) => socket.send(JSON.stringify(frame)))
}

export function chat(server: Server): void {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 256 * 1024 })

  server.on('upgrade', (request, socket, head) => {
    const url = new URL(request.url ?? '', 'http://local')
    if (url.pathname !== '/connect') return // the bundler has a socket of its own
    const session = sessionOf(url.searchParams.get('token') ?? '')
    if (!session) {
      socket.end('HTTP/1.1 401 Unauthorized\r\n\r\n')
      return
    }
    const number = session.user.u_number
    sockets.handleUpgrade(request, socket, head, (opened) => {
      connected.set(number, (connected.get(number) ?? new Set()).add(opened))
      opened.on('error', () => opened.terminate())
      opened.on('close', () => connected.get(number)?.delete(opened))
      opened.on('message', (data) => {
        const sent = read(String(data))
        for (const frame of sent ? replyTo(session.user, sent) : []) opened.send(JSON.stringify(frame))
      })
    })
  })
}

/** A refusal is shown to the user; what it carries as `subData` is answered as well. */
function replyTo(me: User, sent: Sent): object[] {
  const known = heard.get(sent.serverType)
  if (!known) return []
  const answer = (subData: unknown) => ({ serverType: known.answer, subData })
  try {
    return [answer(known.hear(me, sent))]
  } catch (error) {
    const refusal = error instanceof Refusal ? error : undefined
    if (!refusal) console.error(`chat frame ${sent.serverType}`, error)
    const told = { serverType: 1000, content: { error: refusal?.message ?? BROKEN } }
    return refusal?.extra.subData ? [told, answer(refusal.extra.subData)] : [told]
  }
}

function read(text: string): Sent | undefined {
  const { serverType, subData, receiver, Receiver } = recordOf(parsed(text))
  if (typeof serverType !== 'number') return undefined
  return { serverType, subData, arg: recordOf(subData), to: String(receiver ?? Receiver ?? '') }
}

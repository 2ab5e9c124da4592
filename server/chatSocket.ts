/** The chat socket. Each phone or tab on which a user is logged in has a connection, over which JSON frames travel. */
import type { WebSocket } from 'ws'
import type { Bag } from '../src/api/endpoint'
import { BROKEN, Refusal } from './answers'
import type { User } from './data/people'
import { recordOf } from './json'
import { sendTo, socketAt } from './sockets'

interface Frame {
  serverType: number
  subData?: unknown
}
export interface Sent extends Frame {
  /** The payload. Without one it is an empty record. */
  arg: Bag
  /** If the frame sends a message: the recipient's chat number, from the frame's `receiver` or `Receiver`. */
  to: string
  socket: WebSocket
}

const connected = new Map<string, Set<WebSocket>>()

/** Handles a frame, and returns the `subData` of the reply. */
type Hear = (me: User, sent: Sent) => unknown
export const frameHandlers = new Map<number, { hear: Hear; answer: number }>()
/** `answer`: the `serverType` of the reply. */
export const onFrame = (serverType: number, hear: Hear, answer = serverType): void =>
  void frameHandlers.set(serverType, { hear, answer })

/** `to`: the recipient's chat number. */
export function sendFrame(to: string, frame: Frame, except?: WebSocket): void {
  connected.get(to)?.forEach((socket) => socket !== except && sendTo(socket, frame))
}

socketAt('/connect', {
  open(socket, { user }) {
    const number = user.u_number
    connected.set(number, (connected.get(number) ?? new Set()).add(socket))
    socket.on('close', () => connected.get(number)?.delete(socket))
    return (frame) => {
      const sent = read(frame, socket)
      for (const reply of sent ? replyTo(user, sent) : []) sendTo(socket, reply)
    }
  },
})

export function replyTo(me: User, sent: Sent): object[] {
  const listener = frameHandlers.get(sent.serverType)
  if (!listener) return []
  const answer = (subData: unknown) => ({ serverType: listener.answer, subData })
  try {
    return [answer(listener.hear(me, sent))]
  } catch (error) {
    const refusal = error instanceof Refusal ? error : undefined
    if (!refusal) console.error(`chat frame ${sent.serverType}`, error)
    const told = { serverType: 1000, content: { error: refusal?.message ?? BROKEN } }
    return refusal?.extra.subData ? [told, answer(refusal.extra.subData)] : [told]
  }
}

function read({ serverType, subData, receiver, Receiver }: Bag, socket: WebSocket): Sent | undefined {
  if (typeof serverType !== 'number') return undefined
  return { serverType, subData, arg: recordOf(subData), to: String(receiver ?? Receiver ?? ''), socket }
}

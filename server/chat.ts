/** The chat socket: one connection a user and device, JSON frames. */
import type { Server } from 'node:http'
import { WebSocketServer, type WebSocket } from 'ws'
import { sessionOf } from './sessions'

interface Frame {
  serverType: number
  receiver?: string
  Receiver?: string
  subData?: unknown
}

const connected = new Map<string, Set<WebSocket>>()

type Hear = (from: string, frame: Frame, answer: (frame: Frame) => void) => void
const heard = new Map<number, Hear>()

/** Registers what happens on a frame of this code. */
export const onFrame = (serverType: number, hear: Hear): void => void heard.set(serverType, hear)

/** Reaches every device of the user with this chat number. */
export function sendFrame(to: string, frame: Frame): void {
  connected.get(to)?.forEach((socket) => socket.send(JSON.stringify(frame)))
}

export function chat(server: Server): void {
  const sockets = new WebSocketServer({ noServer: true })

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
      opened.on('close', () => connected.get(number)?.delete(opened))
      opened.on('message', (data) => {
        const frame = read(String(data))
        if (frame) heard.get(frame.serverType)?.(number, frame, (answer) => opened.send(JSON.stringify(answer)))
      })
    })
  })
}

function read(text: string): Frame | undefined {
  try {
    const frame = JSON.parse(text) as Frame | null
    return typeof frame?.serverType === 'number' ? frame : undefined
  } catch {
    return undefined
  }
}

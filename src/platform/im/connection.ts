/** The connection to the IM cloud. After a loss it reconnects. */
import { NoAnswer, PlatformError } from '../failure'
import { services } from '../local'
import { connectSocket } from '../network'
import type { ImCalls, ImEvent, ImReply } from './records'

/** How long to wait for an answer, in ms. */
const PATIENCE = 15_000
/** In ms. A connection is ready after two exchanges. */
const OPENING = 2 * PATIENCE
const RECONNECT = 2000
/** In ms, between calls that test whether the connection still works. */
const HEARTBEAT = 30_000
/** The error code of calls that fail because the cloud refuses the session. */
export const SESSION_OVER = 401

export interface ConnectionOptions {
  account(): { id: string; token: string } | undefined
  hear(event: ImEvent): void
  connected(): void
}

interface Call {
  frame: { call: number; name: string; arg: object }
  timer?: ReturnType<typeof setTimeout>
  resolve(result: unknown): void
  reject(failure: PlatformError): void
  /** Checked just before sending. False for a chat message if it was deleted meanwhile, or if its sender's login has
   *  ended. */
  isWanted(): boolean
}

const offline = () => new NoAnswer('im', 'no answer', 5)

export function createConnection({ account, hear, connected }: ConnectionOptions) {
  const calls = new Map<number, Call>()
  let socket: WebSocket | undefined
  let status: 'disconnected' | 'connecting' | 'connected' = 'disconnected'
  /** The number of the latest known event. After a reconnect the cloud sends what the client has missed since. */
  let since: number | undefined
  let count = 0
  let comeback: ReturnType<typeof setTimeout> | undefined
  let heartbeat: ReturnType<typeof setInterval> | undefined

  function drop() {
    clearTimeout(comeback)
    clearInterval(heartbeat)
    const old = socket
    socket = undefined
    old?.close()
  }

  function lose(lost: WebSocket) {
    if (socket !== lost) return
    drop()
    status = 'connecting'
    comeback = setTimeout(open, RECONNECT)
  }

  /** Reconnects if the cloud doesn't answer in time. A dead connection doesn't always raise a close event. */
  const watch = (line: WebSocket, isWaiting: () => boolean, patience = PATIENCE) =>
    setTimeout(() => isWaiting() && lose(line), patience)

  /** `send` has no time limit: messages wait for a connection. */
  function limit(call: Call, patience = PATIENCE) {
    const { name, call: number } = call.frame
    clearTimeout(call.timer)
    if (name !== 'send') call.timer = setTimeout(() => calls.delete(number) && call.reject(offline()), patience)
  }

  function transmit(call: Call) {
    if (!call.isWanted()) {
      calls.delete(call.frame.call)
      return call.reject(offline())
    }
    socket!.send(JSON.stringify(call.frame))
    watch(socket!, () => calls.has(call.frame.call))
    limit(call)
  }

  function receive(reply: ImReply) {
    if ('refused' in reply) close(new PlatformError('im:fail refused', SESSION_OVER, reply.refused))
    else if ('ready' in reply) {
      since = reply.ready
      status = 'connected'
      heartbeat = setInterval(test, HEARTBEAT)
      calls.forEach(transmit)
      connected()
    } else if ('call' in reply) {
      const call = calls.get(reply.call)
      calls.delete(reply.call)
      if (reply.error) call?.reject(new PlatformError('im:fail refused', reply.status, reply.error))
      else call?.resolve(reply.result)
    } else {
      since = reply.number
      hear(reply)
    }
  }

  function open() {
    const own = account()
    // `own` is missing if another tab has found the session expired. If the app is reconnecting (`connecting`), this
    // retries until the user has logged in again. It doesn't call `close`, which would reset `since`: the cloud would
    // then not send the missed events.
    if (!own && status === 'connecting') return void (comeback = setTimeout(open, RECONNECT))
    if (!own) return close()
    const host = (services.host || location.origin).replace(/^http/, 'ws')
    const line = (socket = connectSocket(`${host}/_platform/im?token=${own.token}`))
    status = 'connecting'
    let isOpen = false
    line.onopen = () => {
      isOpen = true
      line.send(JSON.stringify({ hello: own.id, since }))
      watch(line, () => status !== 'connected')
    }
    line.onmessage = ({ data }) => socket === line && receive(JSON.parse(String(data)) as ImReply)
    line.onclose = line.onerror = () => lose(line)
    watch(line, () => !isOpen, OPENING)
  }

  function close(failure = offline()) {
    drop()
    status = 'disconnected'
    since = undefined
    for (const call of calls.values()) call.reject(failure)
    calls.clear()
  }

  const connect = () => void (status === 'disconnected' && open())

  const call = <Name extends keyof ImCalls>(name: Name, arg: Parameters<ImCalls[Name]>[0], isWanted = () => true) =>
    new Promise<ReturnType<ImCalls[Name]>>((resolve, reject) => {
      const waiting: Call = { frame: { call: ++count, name, arg }, resolve, reject, isWanted }
      calls.set(count, waiting)
      if (status === 'connected') return transmit(waiting)
      limit(waiting, OPENING)
      connect()
    })

  const test = () => void call('subscribe', { ids: [] }).catch(() => {})
  // After a change of network the connection may be dead without a close event.
  globalThis.addEventListener?.('online', () => status === 'connected' && test())

  return { status: () => status, connect, close, call }
}

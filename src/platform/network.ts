import { bus } from './bus'
import { NoAnswer } from './failure'

export interface RequestOptions {
  url: string
  method?: string
  header?: Record<string, string>
  data?: unknown
  timeout?: number
}

export interface NetworkAnswer {
  statusCode: number
  /** The parsed JSON, else the text. */
  data: unknown
  header: Headers
}

const parse = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/** The answer to this very request, when the first page has sent it ahead of the app; it serves once. */
function sentAhead(url: string, header: RequestOptions['header']): Promise<[Response, string]> | undefined {
  const key = `${url} ${header?.authorization}`
  const answer = globalThis.quorviAhead?.get(key)
  globalThis.quorviAhead?.delete(key)
  return answer
}

let lost = false
/** The browser tells that the phone is back online, not that a dead line answers again. */
function answered() {
  if (lost) globalThis.dispatchEvent?.(new Event('online'))
  lost = false
}

/** A change arrives although the app is reloaded, or dropped by the phone, before it has gone out. Browsers do that for
 *  64 KB. What they refuse to send like that goes out at the next try. */
export const outlastsApp = (body = '') => new Blob([body]).size < 60_000

/** Fails when the browser keeps the page for the way back: Safari then never settles a call that outlasts the app. */
const pageLeft = (signal: AbortSignal) =>
  new Promise<never>((_, reject) =>
    globalThis.addEventListener?.('pagehide', ({ persisted }) => persisted && reject(new Error('left')), { signal }),
  )

/** Any HTTP status settles; only "no answer" fails. */
export async function request({
  url,
  method = 'GET',
  header,
  data,
  timeout = 60000,
}: RequestOptions): Promise<NetworkAnswer> {
  const stop = AbortSignal.timeout(timeout)
  const body = data === undefined ? undefined : JSON.stringify(data)
  try {
    const asked =
      sentAhead(url, header) ??
      fetch(url, {
        method,
        headers: data === undefined ? header : { 'content-type': 'application/json', ...header },
        body,
        keepalive: method !== 'GET' && !lost && outlastsApp(body),
        signal: stop,
        cache: 'no-store', // some GETs change state
      }).then(async (response) => [response, await response.text()] as const)
    const [answer, text] = await Promise.race([asked, pageLeft(stop)])
    answered()
    return { statusCode: answer.status, data: parse(text), header: answer.headers }
  } catch (error) {
    lost = true
    throw stop.aborted ? new NoAnswer('request', 'timeout', 5) : new NoAnswer('request', (error as Error).message)
  }
}

/** A browser tells no reason when a connection is refused; a credential that has run out is the likeliest. */
export function connectSocket(url: string): WebSocket {
  const socket = new WebSocket(url)
  const refused = () => bus.emit('socketRefused')
  socket.addEventListener('error', refused)
  socket.addEventListener('open', () => socket.removeEventListener('error', refused))
  return socket
}

import { bus } from './bus'
import { NoAnswer } from './failure'

/** How long a request waits for its answer, in ms. */
export const PATIENCE = 60_000

export interface RequestOptions {
  url: string
  method?: string
  header?: Record<string, string>
  data?: unknown
  /** Changes the values of a JSON answer, as the second argument of `JSON.parse` does. */
  read?: (name: string, value: unknown) => unknown
}

export interface NetworkAnswer {
  statusCode: number
  data: unknown
  header: Headers
}

const parse = (text: string, read: RequestOptions['read']): unknown => {
  try {
    return JSON.parse(text, read)
  } catch {
    return text
  }
}

/** The answer to a request that `askAhead.ts` sent while the app's code was loading. */
function sentAhead(url: string, header: RequestOptions['header']): Promise<[Response, string]> | undefined {
  const key = `${url} ${header?.authorization}`
  const answer = globalThis.quorviAhead?.get(key)
  globalThis.quorviAhead?.delete(key)
  return answer
}

let lost = false
/** Emits the event `online` when the server can be reached again. The browser emits it only if the phone was offline,
 *  not if the server was. */
function answered() {
  if (lost) globalThis.dispatchEvent?.(new Event('online'))
  lost = false
}

/** Whether a body is small enough for `keepalive`, with which the request goes out even if the app is closed. Browsers
 *  allow 64 KB for all open `keepalive` requests together. */
export const fitsKeepalive = (body = '') => new Blob([body]).size < 60_000

/** Rejects when the browser puts the app into its back-forward cache. In Safari, a `keepalive` request that is open at
 *  that time never settles, even after the user has returned to the app. */
const pageLeft = (signal: AbortSignal) =>
  new Promise<never>((_, reject) =>
    globalThis.addEventListener?.('pagehide', ({ persisted }) => persisted && reject(new Error('left')), { signal }),
  )

/** Resolves with any HTTP status, or rejects with `NoAnswer`. */
export async function request({ url, method = 'GET', header, data, read }: RequestOptions): Promise<NetworkAnswer> {
  const stop = AbortSignal.timeout(PATIENCE)
  const body = data === undefined ? undefined : JSON.stringify(data)
  try {
    const asked =
      sentAhead(url, header) ??
      fetch(url, {
        method,
        headers: data === undefined ? header : { 'content-type': 'application/json', ...header },
        body,
        keepalive: method !== 'GET' && !lost && fitsKeepalive(body),
        signal: stop,
        cache: 'no-store', // some GETs change state
      }).then(async (response) => [response, await response.text()] as const)
    const [answer, text] = await Promise.race([asked, pageLeft(stop)])
    answered()
    return { statusCode: answer.status, data: parse(text, read), header: answer.headers }
  } catch (error) {
    lost = true
    throw stop.aborted ? new NoAnswer('request', 'timeout', 5) : new NoAnswer('request', (error as Error).message)
  }
}

/** Emits `socketRefused` if the connection can't be opened. Browsers don't tell why, but the token in `url` may have
 *  expired. So `appHooks.ts` listens to this event and renews an expired token. */
export function connectSocket(url: string): WebSocket {
  const socket = new WebSocket(url)
  const refused = () => bus.emit('socketRefused')
  socket.addEventListener('error', refused)
  socket.addEventListener('open', () => socket.removeEventListener('error', refused))
  return socket
}

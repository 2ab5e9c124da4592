import { bus } from './bus'
import { NoAnswer } from './failure'
import { localPath, nameOf } from './localFiles'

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
function sentAhead(url: string, header: RequestOptions['header']): Promise<Response> | undefined {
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

/** Any HTTP status settles; only "no answer" fails. */
export async function request({
  url,
  method = 'GET',
  header,
  data,
  timeout = 60000,
}: RequestOptions): Promise<NetworkAnswer> {
  const stop = AbortSignal.timeout(timeout)
  try {
    const answer = await (sentAhead(url, header) ??
      fetch(url, {
        method,
        headers: data === undefined ? header : { 'content-type': 'application/json', ...header },
        body: data === undefined ? undefined : JSON.stringify(data),
        signal: stop,
        cache: 'no-store', // some GETs change state
      }))
    const text = await answer.text()
    answered()
    return { statusCode: answer.status, data: parse(text), header: answer.headers }
  } catch (error) {
    lost = true
    throw stop.aborted ? new NoAnswer('request', 'timeout', 5) : new NoAnswer('request', (error as Error).message)
  }
}

/** Sends one form with a file; `data` is the answer's text. Progress comes in whole percent. */
export function sendForm(options: {
  url: string
  form: FormData
  header?: Record<string, string>
  timeout?: number
  onProgress?(percent: number, sent: number, total: number): void
}): Promise<{ statusCode: number; data: string }> {
  return new Promise((resolve, reject) => {
    // fetch reports no upload progress.
    const call = new XMLHttpRequest()
    call.open('POST', options.url)
    call.timeout = options.timeout ?? 60000
    for (const [name, value] of Object.entries(options.header ?? {})) call.setRequestHeader(name, value)
    call.upload.onprogress = ({ loaded, total }) =>
      options.onProgress?.(total ? Math.floor((loaded / total) * 100) : 0, loaded, total)
    call.onload = () => resolve({ statusCode: call.status, data: call.responseText })
    call.onerror = () => reject(new NoAnswer('uploadFile', 'network'))
    call.ontimeout = () => reject(new NoAnswer('uploadFile', 'timeout', 5))
    call.send(options.form)
  })
}

/** The answer's content as a local address; progress comes in whole percent. */
export async function download(options: {
  url: string
  onProgress?(percent: number): void
}): Promise<{ statusCode: number; tempPath: string }> {
  try {
    const answer = await fetch(options.url, { signal: AbortSignal.timeout(60000) })
    const total = Number(answer.headers.get('content-length')) || 0
    const chunks: Uint8Array<ArrayBuffer>[] = []
    let received = 0
    const reader = answer.body!.getReader()
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      chunks.push(part.value as Uint8Array<ArrayBuffer>)
      received += part.value.length
      if (total) options.onProgress?.(Math.floor((received / total) * 100))
    }
    const type = answer.headers.get('content-type') ?? undefined
    const file = new File(chunks, nameOf(options.url), { type })
    return { statusCode: answer.status, tempPath: localPath(file, { temporary: true }) }
  } catch (error) {
    throw new NoAnswer('downloadFile', (error as Error).message)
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

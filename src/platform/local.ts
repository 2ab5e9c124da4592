/** Calls to the services under `/_platform/` on the back end's host. The local back end simulates them. */
import { PlatformError } from './failure'
import { request } from './network'

type Header = Record<string, string>

export const services = {
  host: '',
  map: { host: '', key: '' },
  header: (): Header => ({}),
  /** The API client replaces this function by one that also renews an expired session and retries. */
  authorised: <A extends { statusCode: number }>(send: (header: Header) => Promise<A>): Promise<A> =>
    send(services.header()),
}

export async function callService<A>(path: string, data?: unknown): Promise<A> {
  const answer = await services.authorised((header) =>
    request({ url: `${services.host}/_platform/${path}`, method: data === undefined ? 'GET' : 'POST', header, data }),
  )
  // A gateway may answer with an HTML page of its own and status 200.
  if (answer.statusCode === 200 && typeof answer.data !== 'string') return answer.data as A
  const { message } = (answer.data ?? {}) as { message?: string }
  throw new PlatformError(`${path}:fail ${answer.statusCode}`, answer.statusCode, message)
}

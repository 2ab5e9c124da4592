/** The builders of the back end's operations, such as `get.path`. */
import type { LoginToken } from '@/model/user'

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'
export type Bag = Record<string, unknown>
/** A path with placeholders such as "{id}", which the argument fills, or a function that chooses such a path. */
export type Template<A> = string | ((arg: A) => string)

export interface Travel<A> {
  /** What is sent as query parameters. 'params': the members of the argument's `params`. 'object': all members of the
   *  argument. 'built': all members except empty texts. Null and undefined are never sent. */
  query?: 'params' | 'object' | 'built'
  /** 'object': the whole argument is the body. */
  body?: 'object' | ((arg: A) => unknown)
  /** Sent only if `settings.extensions` is on. */
  headers?: Record<string, string>
  /** Must not be done twice, even if its answer is lost. */
  creates?: true
  /** A GET that changes something. */
  changes?: true
}

export interface CallOptions {
  /** See `QUIET`. */
  quiet?: boolean
  /** Sent in place of the stored credential. */
  login?: LoginToken
  headers?: Record<string, string>
}

/** What an operation is called with. The argument can be left out only if it has no required member. */
export type Given<A, Options = CallOptions> = {} extends A ? [arg?: A, options?: Options] : [arg: A, options?: Options]

export interface Operation<A = Bag, R = unknown> {
  (...given: Given<A>): Promise<R>
  readonly method: Method
  readonly template: Template<A>
  readonly travel: Travel<A>
}

export interface Call {
  method: Method
  /** The path as it goes out, filled and with its query. */
  path: string
  /** The path with its placeholders. */
  template: string
  body?: unknown
  headers?: Record<string, string>
  creates?: true
  changes?: true
  options?: CallOptions
}

type Send = (call: Call) => Promise<unknown>
let send: Send = async (call) => {
  throw new Error(`${call.method} ${call.path}: no client is set up`)
}
/** The app sets its client here at start-up. */
export const sendThrough = (client: Send) => void (send = client)

const HOLE = /\{([^}]+)\}/g

/** An emoji that is cut in half would make the encoding throw. */
const component = (value: unknown) => encodeURIComponent(String(value).toWellFormed())

const absent = (value: unknown) => value === undefined || value === null

const member = (arg: unknown, name: string): unknown =>
  name === 'value' ? arg : name.split('.').reduce<unknown>((at, key) => (absent(at) ? at : (at as Bag)[key]), arg)

function fillSegments(path: string, arg: unknown): string {
  return path.replace(HOLE, (hole, name: string, at: number) => {
    const value = member(arg, name)
    if (absent(value)) throw new TypeError(`${path}: ${name} is missing`)
    const text = String(value)
    const glued = path[at - 1] !== '/' || (path[at + hole.length] ?? '/') !== '/'
    // An empty value, "." or ".." could lead the call to another endpoint: URL parsers resolve such dots, even
    // percent-encoded ones.
    if (!glued && (text === '' || text === '.' || text === '..')) throw new TypeError(`${path}: ${name} is "${text}"`)
    return component(text)
  })
}

function fillQuery(query: string, arg: unknown): string[] {
  return query.split('&').flatMap((pair) => {
    let missing = false
    const filled = pair.replace(HOLE, (_, name: string) => {
      const value = member(arg, name)
      missing ||= absent(value)
      return missing ? '' : component(value)
    })
    return missing ? [] : [filled]
  })
}

function pairs(from: unknown, keepEmpty: boolean): string[] {
  return Object.entries((from ?? {}) as Bag).flatMap(([key, value]) =>
    (Array.isArray(value) ? value : [value])
      .filter((one) => !absent(one) && (keepEmpty || one !== ''))
      .map((one) => `${encodeURIComponent(key)}=${component(typeof one === 'object' ? JSON.stringify(one) : one)}`),
  )
}

export function prepare<A>(
  operation: Pick<Operation<A>, 'method' | 'template' | 'travel'>,
  arg?: A,
  options?: CallOptions,
): Call {
  const { method, travel } = operation
  const template = typeof operation.template === 'function' ? operation.template(arg as A) : operation.template
  const mark = template.indexOf('?')
  const path = fillSegments(mark < 0 ? template : template.slice(0, mark), arg)
  const query = mark < 0 ? [] : fillQuery(template.slice(mark + 1), arg)
  if (travel.query === 'params') query.push(...pairs((arg as Bag | undefined)?.params, true))
  else if (travel.query) query.push(...pairs(arg, travel.query === 'object'))
  const call: Call = { method, template, path: query.length ? `${path}?${query.join('&')}` : path }
  if (travel.body) call.body = typeof travel.body === 'function' ? travel.body(arg as A) : (arg ?? {})
  if (travel.headers) call.headers = travel.headers
  if (travel.creates) call.creates = travel.creates
  if (travel.changes) call.changes = true
  if (options) call.options = options
  return call
}

export function endpoint<A, R>(method: Method, template: Template<A>, travel: Travel<A> = {}): Operation<A, R> {
  const shape = { method, template, travel }
  // async: a broken argument rejects instead of throwing at once.
  const operation = async (arg?: A, options?: CallOptions) => (await send(prepare(shape, arg, options))) as R
  return Object.assign(operation as (...given: Given<A>) => Promise<R>, shape)
}

const verb = (method: Method, travel: Pick<Travel<unknown>, 'creates' | 'changes'> = {}) => ({
  /** Only the filled template is sent. */
  path: <A = void, R = unknown>(template: Template<A>) => endpoint<A, R>(method, template, travel),
  /** The member `params` becomes the query. */
  params: <A = { params?: Bag }, R = unknown>(template: Template<A>) =>
    endpoint<A, R>(method, template, { ...travel, query: 'params' }),
  /** All members become query parameters, except null and undefined. */
  object: <A = Bag, R = unknown>(template: Template<A>) =>
    endpoint<A, R>(method, template, { ...travel, query: 'object' }),
  /** All members become query parameters, except null, undefined and empty texts. */
  built: <A = Bag, R = unknown>(template: Template<A>) =>
    endpoint<A, R>(method, template, { ...travel, query: 'built' }),
  /** The whole object is the JSON body. */
  body: <A = Bag, R = unknown>(template: Template<A>) =>
    endpoint<A, R>(method, template, { ...travel, body: 'object' }),
  /** The body is made by a function. */
  own: <A = Bag, R = unknown>(template: Template<A>, make: (arg: A) => unknown) =>
    endpoint<A, R>(method, template, { ...travel, body: make }),
})

export const get = verb('GET')
/** For changes that travel by GET. */
export const change = verb('GET', { changes: true })
export const post = verb('POST')
/** For calls that must not be done twice, such as making an order. */
export const create = verb('POST', { creates: true })
export const put = verb('PUT')
export const del = verb('DELETE')

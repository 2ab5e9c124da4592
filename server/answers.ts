/** Answers are registered under the operations that the app calls, so method and path stand in one place. */
import type { Bag, Method, Operation } from '../src/api/endpoint'
import { recordOf } from './json'
import { sessionOf, type Session } from './sessions'
import type { User } from './data/people'

export interface Ask {
  /** Query, body and path members in one record; a path member holds over the others. Query and path values are text. */
  arg: Bag
  query: Record<string, string>
  authorization?: string
  /** The session and its user; absent for a guest. */
  session?: Session
  me?: User
  /** The session's user; a guest is refused with 401. */
  user(): User
  text(name: string, otherwise?: string): string
  number(name: string, otherwise?: number): number
  page: number
  limit: number
}

/** Ends the call with a status and a message that the app shows. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly extra: Bag = {},
  ) {
    super(message)
  }
}
export function refuse(status: number, message: string, extra?: Bag): never {
  throw new Refusal(status, message, extra)
}

/** What people read when an answer broke. */
export const BROKEN = '服务器开小差了，请稍后再试'

type Reply = (ask: Ask) => unknown

interface Route {
  method: Method
  segments: { pattern: RegExp; names: string[]; literal: boolean }[]
  reply: Reply
}

const routes: Route[] = []

const segment = (text: string) => {
  const names: string[] = []
  const source = text
    .split(/(\{[^}]+\})/)
    .map((piece) => {
      if (!piece.startsWith('{')) return piece.replace(/[.*+?^$()|[\]\\]/g, '\\$&')
      names.push(piece.slice(1, -1))
      return text === piece ? '(.+)' : '(.*)'
    })
    .join('')
  return { pattern: new RegExp(`^${source}$`), names, literal: !names.length }
}

/** "/a/b" of a template or an address, without its query and without slashes at its ends. */
const pathOf = (address: string) => address.replace(/\?.*$/s, '').replace(/^\/+|\/+$/g, '')

export const templateOf = (operation: { template: unknown }): string =>
  typeof operation.template === 'function' ? (operation.template({}) as string) : (operation.template as string)

export function answerAt(method: Method, template: string, reply: Reply): void {
  routes.push({ method, segments: pathOf(template).split('/').map(segment), reply })
}

export function answer<A, R>(operation: Operation<A, R>, reply: (ask: Ask) => NoInfer<R> | Promise<NoInfer<R>>): void {
  answerAt(operation.method, templateOf(operation), reply as Reply)
}

/** The leftmost literal decides between templates that both fit. */
const moreLiteral = (a: Route, b: Route) => {
  const at = a.segments.findIndex(({ literal }, index) => literal !== b.segments[index]!.literal)
  return at >= 0 && a.segments[at]!.literal
}

/** A path that is no sound encoding is taken as it stands. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

function find(method: Method, path: string): { reply: Reply; members: Record<string, string> } | undefined {
  const parts = pathOf(path).split('/')
  let best: Route | undefined
  for (const route of routes) {
    if (route.method !== method || route.segments.length !== parts.length) continue
    if (!route.segments.every(({ pattern }, at) => pattern.test(parts[at]!))) continue
    if (!best || moreLiteral(route, best)) best = route
  }
  if (!best) return undefined
  const members: Record<string, string> = {}
  best.segments.forEach(({ pattern, names }, at) =>
    names.forEach((name, n) => (members[name] = decoded(pattern.exec(parts[at]!)![n + 1]!))),
  )
  return { reply: best.reply, members }
}

interface Endpoint {
  method: Method
  template: unknown
}
const answerTo = (operation: Endpoint) =>
  find(operation.method, templateOf(operation).replace(/\{[^}]+\}/g, '7'))?.reply

/** True when the operation has an answer of its own or shares another's endpoint. */
export const isAnswered = (operation: Endpoint): boolean => answerTo(operation) !== undefined

/** Leaves a call to another operation's answer. What is added holds over what was sent, unless it has no value. */
export function handOn<R>(operation: Endpoint, ask: Ask, added: Bag = {}): R {
  const more = Object.fromEntries(Object.entries(added).filter(([, value]) => value !== undefined))
  const query = { ...ask.query, ...(more as Record<string, string>) }
  return answerTo(operation)!({ ...ask, query, ...reading({ ...ask.arg, ...more }) }) as R
}

/** An operation that does what another one does; members that are called otherwise there are added. */
export const alias = (operation: Endpoint, other: Endpoint, added?: (ask: Ask) => Bag): void =>
  answerAt(operation.method, templateOf(operation), (ask) => handOn(other, ask, added?.(ask)))

/** Reads one record of arguments. */
function reading(arg: Bag): Pick<Ask, 'arg' | 'text' | 'number' | 'page' | 'limit'> {
  const number = (name: string, otherwise = 0) => {
    const value = arg[name]
    return value === undefined || value === null || value === '' || Number.isNaN(Number(value))
      ? otherwise
      : Number(value)
  }
  return {
    arg,
    text: (name, otherwise = '') => (arg[name] === undefined || arg[name] === null ? otherwise : String(arg[name])),
    number,
    page: Math.max(1, number('page', 1)),
    limit: Math.min(10000, Math.max(1, number('limit', number('pageSize', 10)))),
  }
}

interface Incoming {
  method: string
  /** After the API base, or from the root for "/api/". */
  path: string
  query: Record<string, string>
  body: unknown
  authorization?: string
  identity?: string
}

export async function dispatch(call: Incoming): Promise<{ status: number; body: unknown }> {
  const found = find(call.method as Method, call.path)
  if (!found) return { status: 501, body: { message: `${call.method} ${call.path} 尚未开放` } }
  const session = sessionOf(call.authorization)
  const arg: Bag = { ...call.query, ...recordOf(call.body), ...found.members }
  if (call.identity) arg['x-identity'] = call.identity
  const ask: Ask = {
    ...reading(arg),
    query: call.query,
    authorization: call.authorization,
    session,
    me: session?.user,
    user: () => session?.user ?? refuse(401, '请先登录'),
  }
  try {
    return { status: 200, body: await found.reply(ask) }
  } catch (error) {
    if (error instanceof Refusal) return { status: error.status, body: { message: error.message, ...error.extra } }
    console.error(`${call.method} ${call.path}`, error)
    return { status: 500, body: { message: BROKEN } }
  }
}

/** The answers to calls, registered by method and path. */
import type { Bag, Method, Operation, Travel } from '../src/api/endpoint'
import { decoded } from '../src/platform/query'
import { MALFORMED } from './fields'
import { identityKey } from './identity'
import { isSound, recordOf, withOwnUploads, withPlainPhones } from './json'
import { readArguments, type CallArguments } from './callArguments'
import { Refusal, refuse } from './refusal'
import { answerOnce } from './repeats'
import { sessionOf, type Session } from './sessions'
import type { User } from './data/people'

export { Refusal, refuse }

/** The names of an operation's arguments. */
type NameIn<A> = A extends object
  ? Exclude<keyof A & string, 'params'> | ('params' extends keyof A ? NameIn<A['params']> : never)
  : A extends string | number
    ? 'value'
    : never

/** What the handler of an operation receives: `ask.text('id')` reads an argument, `ask.user()` returns the logged-in
 *  user. */
export type Ask<A = Bag> = CallArguments<NameIn<A> | 'limit'> & Caller

interface Caller {
  query: Record<string, string>
  authorization?: string
  /** Undefined for a guest, like `me`. */
  session?: Session
  me?: User
  /** The key for rate limits: the user, or a guest's network address. */
  caller: string
  /** The session's user. Refuses guests with status 401. */
  user(): User
}

/** The message for users after an unexpected error. */
export const BROKEN = '服务器开小差了，请稍后再试'

type Reply = (ask: Ask) => unknown

interface Route {
  method: Method
  segments: { pattern: RegExp; names: string[]; literal: boolean }[]
  reply: Reply
  renewing?: boolean
  changes: boolean
}

// Hono's own router has no templates like "topic{id}".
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

/** The path of a template or an address: without its query, and without slashes at either end. */
const pathOf = (address: string) => address.replace(/\?.*$/s, '').replace(/^\/+|(?<!\/)\/+$/g, '')

export const templateOf = (operation: { template: unknown }): string =>
  typeof operation.template === 'function' ? (operation.template({}) as string) : (operation.template as string)

interface Endpoint {
  method: Method
  template: unknown
  travel?: Pick<Travel<unknown>, 'changes'>
}

interface AnswerOptions {
  /** Accepts an expired credential that can still be renewed. Renewing a login and logging out need this. */
  renewing?: boolean
  /** A GET that changes something. */
  changes?: boolean
}

export function answerAt(method: Method, template: string, reply: Reply, options: AnswerOptions = {}): void {
  const segments = pathOf(template).split('/').map(segment)
  routes.push({ method, segments, reply, ...options, changes: method !== 'GET' || options.changes === true })
}

const shapeOf = ({ method, template }: Endpoint) =>
  `${method} ${pathOf(templateOf({ template })).replace(/\{[^}]+\}/g, '{}')}`

/** Registers the answer to an operation, or to several operations that share a method and a path. */
export function answer<A, R>(
  operations: Operation<A, R> | readonly [Operation<A, R>, ...Endpoint[]],
  reply: (ask: Ask<NoInfer<A>>) => NoInfer<R> | Promise<NoInfer<R>>,
  options?: AnswerOptions,
): void {
  const [first, ...others] = typeof operations === 'function' ? [operations] : operations
  const stray = others.find((other) => shapeOf(other) !== shapeOf(first))
  if (stray) throw new Error(`${shapeOf(stray)} is no ${shapeOf(first)}`)
  answerAt(first.method, templateOf(first), reply as Reply, { changes: first.travel.changes, ...options })
}

/** Whether `a` has priority over `b` for a path that fits both. The first segment that is literal in only one of them
 *  decides: `/room/my/{id}` has priority over `/room/{id}/list`. */
const moreLiteral = (a: Route, b: Route) => {
  const at = a.segments.findIndex(({ literal }, index) => literal !== b.segments[index]!.literal)
  return at >= 0 && a.segments[at]!.literal
}

function find(method: Method, path: string): (Route & { members: Record<string, string> }) | undefined {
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
  return { ...best, members }
}

const answerTo = (operation: Endpoint) =>
  find(operation.method, templateOf(operation).replace(/\{[^}]+\}/g, '7'))?.reply

export const isAnswered = (operation: Endpoint): boolean => answerTo(operation) !== undefined

/** Passes a call on to the handler of another operation. `added` replaces arguments of the same name. */
export function forwardTo<R>(operation: Endpoint, ask: Ask, added: Bag = {}): R {
  const more = Object.fromEntries(Object.entries(added).filter(([, value]) => value !== undefined))
  const query = { ...ask.query, ...(more as Record<string, string>) }
  return answerTo(operation)!({ ...ask, query, ...readArguments({ ...ask.arg, ...more }) }) as R
}

/** Answers `operation` with the handler of `other`. `added` returns further arguments for that handler. */
export const alias = (operation: Endpoint, other: Endpoint, added?: (ask: Ask) => Bag): void =>
  answerAt(operation.method, templateOf(operation), (ask) => forwardTo(other, ask, added?.(ask)), {
    changes: operation.travel?.changes,
  })

interface Incoming {
  method: string
  /** The path without the API base "/app/v2". Paths below "/api/" don't have this base and stay whole. */
  path: string
  query: Record<string, string>
  body: unknown
  authorization?: string
  /** The caller's network address. */
  address?: string
  identity?: string
  platform?: string
  /** Retries of a change have the same key. */
  key?: string
  /** The user and agency to which the pages in the caller's browser tab belong, in the form of `identityKey`. If the
   *  session has another user or agency by now, the call isn't carried out. */
  openedFor?: string
}

export async function dispatch(call: Incoming): Promise<{ status: number; body: unknown }> {
  const found = find(call.method as Method, call.path)
  if (!found) return { status: 501, body: { message: `${call.method} ${call.path} 尚未开放` } }
  const arg: Bag = { ...call.query, ...recordOf(call.body), ...found.members }
  if (call.identity) arg['x-identity'] = call.identity
  if (call.platform) arg['x-platform'] = call.platform
  function admit(): Session | undefined {
    const session = sessionOf(call.authorization, found!.renewing)
    if (session && call.openedFor && call.openedFor !== identityKey(session))
      refuse(412, '账号或身份已切换，刚才的操作没有提交')
    return session
  }
  function work(session?: Session): unknown {
    if (!isSound(arg)) refuse(400, MALFORMED)
    return found!.reply({
      ...readArguments(withOwnUploads(withPlainPhones(arg))),
      query: call.query,
      authorization: call.authorization,
      session,
      me: session?.user,
      caller: String(session?.user.id ?? call.address),
      user: () => session?.user ?? refuse(401, '请先登录'),
    })
  }
  try {
    const body = found.changes
      ? await answerOnce({ ...call, operation: found.reply, admit, work })
      : await work(admit())
    return { status: 200, body }
  } catch (error) {
    if (error instanceof Refusal) return { status: error.status, body: { message: error.message, ...error.extra } }
    console.error(`${call.method} ${call.path}`, error)
    return { status: 500, body: { message: BROKEN } }
  }
}

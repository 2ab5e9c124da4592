/** Answers are registered under the operations that the app calls, so method and path stand in one place. */
import type { Bag, Method, Operation } from '../src/api/endpoint'
import { MALFORMED } from './fields'
import { workingFor } from './identity'
import { decoded, isSound, recordOf, withPlainPhones } from './json'
import { reading, type Reading } from './reading'
import { Refusal, refuse } from './refusal'
import { holderOf, sessionOf, type Session } from './sessions'
import type { User } from './data/people'

export { Refusal, refuse }

/** The names of an operation's arguments; the members of `params` arrive beside the others. */
type NameIn<A> = A extends object
  ? Exclude<keyof A & string, 'params'> | ('params' extends keyof A ? NameIn<A['params']> : never)
  : A extends string | number
    ? 'value'
    : never

/** A call, with the argument names of its operation. The values are whatever the caller sent. */
export type Ask<A = Bag> = Reading<NameIn<A> | 'limit'> & Caller

interface Caller {
  query: Record<string, string>
  authorization?: string
  /** The session and its user; absent for a guest. */
  session?: Session
  me?: User
  /** The session's user; a guest is refused with 401. */
  user(): User
}

/** What people read when an answer broke. */
export const BROKEN = '服务器开小差了，请稍后再试'

type Reply = (ask: Ask) => unknown

interface Route {
  method: Method
  segments: { pattern: RegExp; names: string[]; literal: boolean }[]
  reply: Reply
  renewing?: boolean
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
const pathOf = (address: string) => address.replace(/\?.*$/s, '').replace(/^\/+|(?<!\/)\/+$/g, '')

export const templateOf = (operation: { template: unknown }): string =>
  typeof operation.template === 'function' ? (operation.template({}) as string) : (operation.template as string)

interface Endpoint {
  method: Method
  template: unknown
}

interface AnswerOptions {
  /** An expired credential will do, as long as it can be exchanged for a new one. */
  renewing?: boolean
}

export function answerAt(method: Method, template: string, reply: Reply, options: AnswerOptions = {}): void {
  routes.push({ method, segments: pathOf(template).split('/').map(segment), reply, ...options })
}

const shapeOf = ({ method, template }: Endpoint) =>
  `${method} ${pathOf(templateOf({ template })).replace(/\{[^}]+\}/g, '{}')}`

/** Operations that share an endpoint have one answer; the first of them names its arguments. */
export function answer<A, R>(
  operations: Operation<A, R> | readonly [Operation<A, R>, ...Endpoint[]],
  reply: (ask: Ask<NoInfer<A>>) => NoInfer<R> | Promise<NoInfer<R>>,
  options?: AnswerOptions,
): void {
  const [first, ...others] = typeof operations === 'function' ? [operations] : operations
  const stray = others.find((other) => shapeOf(other) !== shapeOf(first))
  if (stray) throw new Error(`${shapeOf(stray)} is no ${shapeOf(first)}`)
  answerAt(first.method, templateOf(first), reply as Reply, options)
}

/** The leftmost literal decides between templates that both fit. Hono's router knows no holes such as "topic{id}", and
 *  an answer is also found without a request, to hand a call on. */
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

interface Incoming {
  method: string
  /** After the API base, or from the root for "/api/". */
  path: string
  query: Record<string, string>
  body: unknown
  authorization?: string
  identity?: string
  platform?: string
  /** Names a call over all its repeats: it is carried out once. */
  attempt?: string
  /** The attempts before it, which their sender has changed since and has no answer to. */
  after?: string
  /** Names what a call changes, over all calls for it until one is answered. */
  change?: string
  /** For whom the caller's page was opened. */
  openedFor?: string
}

/** The first results of what was done lately. What was refused may be tried again. */
const done = new Map<string, Promise<unknown>>()
const MOST_DONE = 10_000

function noted(name: string, work: () => unknown): Promise<unknown> {
  const result = Promise.resolve().then(work)
  done.set(name, result)
  result.catch(() => done.delete(name))
  if (done.size > MOST_DONE) done.delete(done.keys().next().value!)
  return result
}

/** Makes it once, however often the app asks because it got no answer. */
const once = (name: string, make: () => unknown) => done.get(name) ?? noted(name, make)

/** A change is made as often as the app asks, since others may have changed the same meanwhile. What is refused because
 *  it has been done already gets its first answer. */
function settled(name: string, change: () => unknown): Promise<unknown> {
  const first = done.get(name)
  return first
    ? Promise.resolve()
        .then(change)
        .catch(() => first)
    : noted(name, change)
}

/** Whoever changes a text because no answer came doesn't know that it has arrived: he gets that answer now. */
async function refuseSecond(before: string): Promise<void> {
  const earlier = await done.get(before)?.catch(() => undefined)
  if (earlier) refuse(409, '上次已提交成功，要再提交一份请重试', { earlier })
}

export async function dispatch(call: Incoming): Promise<{ status: number; body: unknown }> {
  const found = find(call.method as Method, call.path)
  if (!found) return { status: 501, body: { message: `${call.method} ${call.path} 尚未开放` } }
  const arg: Bag = { ...call.query, ...recordOf(call.body), ...found.members }
  if (call.identity) arg['x-identity'] = call.identity
  if (call.platform) arg['x-platform'] = call.platform
  try {
    const { attempt, change } = call
    const nameOf = (id: string) => `${holderOf(call.authorization)?.id} ${id}`
    let session: Session | undefined
    try {
      session = sessionOf(call.authorization, found.renewing)
      if (session && call.openedFor && call.openedFor !== workingFor(session))
        refuse(412, '账号或身份已切换，刚才的操作没有提交')
    } catch (refusal) {
      // Giving up the account ends its session, leaving an agency changes it: whoever has lost the answer to that gets
      // it all the same.
      const first = done.get(nameOf(attempt ?? '')) ?? done.get(nameOf(change ?? ''))
      if (!first) throw refusal
      return { status: 200, body: await first }
    }
    if (!isSound(arg)) refuse(400, MALFORMED)
    const ask: Ask = {
      ...reading(withPlainPhones(arg)),
      query: call.query,
      authorization: call.authorization,
      session,
      me: session?.user,
      user: () => session?.user ?? refuse(401, '请先登录'),
    }
    const reply = () => found.reply(ask)
    for (const before of call.after?.split(',') ?? []) await refuseSecond(nameOf(before))
    const work = () => (change ? settled(nameOf(change), reply) : reply())
    return { status: 200, body: await (attempt ? once(nameOf(attempt), work) : work()) }
  } catch (error) {
    if (error instanceof Refusal) return { status: error.status, body: { message: error.message, ...error.extra } }
    console.error(`${call.method} ${call.path}`, error)
    return { status: 500, body: { message: BROKEN } }
  }
}

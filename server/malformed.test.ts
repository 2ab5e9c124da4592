/** Calls the operations with malformed arguments. A proxy notes which arguments the back end reads, so the test needs
 *  no list of their names. */
import { expect, it, vi } from 'vitest'
import type { Bag, Operation } from '../src/api/endpoint'
import { allOperations } from '../tests/operations'
import { BROKEN, dispatch, isAnswered, templateOf } from './answers'
import { app } from './app'
import { posts } from './data/circlePosts'
import { clubs } from './data/circles'
import { clients } from './data/customers'
import { items } from './data/news'
import { people, type Viewer } from './data/people'
import { estates } from './data/projects'
import { rooms } from './data/rooms'
import { issueCredential, onSessionEnd, startSession, type Session } from './sessions'
import { agencies } from './data/agencies'

const read = vi.hoisted(() => new Set<string>())
vi.mock(import('./callArguments'), async (original) => {
  const { readArguments } = await original()
  const get = (arg: Bag, name: string) => (read.add(name), arg[name])
  return { readArguments: (arg: Bag) => readArguments(new Proxy(arg, { get })) }
})

const malformed: unknown[] = [
  { toString: 1 },
  '__proto__',
  'constructor',
  123,
  -1.5,
  true,
  null,
  [null, {}],
  { a: [1] },
]

/** Values that get past the first checks, such as ids of the user's own records. */
function plausible(me: Viewer): unknown[] {
  const own = (row: object) => ['by', 'owner', 'with_user'].some((name) => (row as Bag)[name] === me?.id)
  const tables: { id: unknown; uuid?: string }[][] = [items, clubs, posts, rooms, estates, clients, agencies, people]
  const records = tables.flatMap((rows) => rows.find(own) ?? rows[0] ?? [])
  return ['1', '一段足够长的文字', ...records.flatMap(({ id, uuid }) => (uuid ? [id, uuid] : [id]))]
}

const broken = new Set<string>()
let thrown = ''

const ended = new WeakSet<Session>()
onSessionEnd((session) => void ended.add(session))

/** Returns a function that gives the user's credential. The function starts a session if there is none, or if one of
 *  the tested calls has ended it. */
function logIn(me: Viewer): () => string | undefined {
  let session: Session | undefined
  let credential: string | undefined
  return () => {
    if (me && (!session || ended.has(session))) {
      session = startSession(me)
      credential = issueCredential(session).token
    }
    return credential
  }
}

async function call(name: string, operation: Operation<Bag>, arg: Bag, authorization: string | undefined) {
  const [template = ''] = templateOf(operation).split('?')
  const path = template.replace(/\{(?:\w+\.)*(\w+)\}/g, (_, member: string) =>
    encodeURIComponent(typeof arg[member] === 'object' ? '1' : String(arg[member] ?? 1)),
  )
  const { status, body } = await dispatch({ method: operation.method, path, query: {}, body: arg, authorization })
  const { message } = (body ?? {}) as { message?: string }
  // Only the text `BROKEN` shows a crash, since some intended refusals also have status 500.
  if (message === BROKEN) broken.add(`${name}: ${thrown}`)
  return status === 200 ? undefined : message
}

/** Looks for arguments that get past as many checks as possible. */
async function furthest(send: (arg: Bag) => Promise<string | undefined>, values: unknown[]): Promise<Bag> {
  let arg: Bag = {}
  let refusal = await send(arg)
  const met = new Set([refusal])
  for (const name of read)
    for (const value of refusal && refusal !== '请先登录' ? values : []) {
      const next = await send({ ...arg, [name]: value })
      if (met.has(next)) continue
      met.add((refusal = next))
      arg = { ...arg, [name]: value }
      break
    }
  return arg
}

it('fails neither on malformed arguments nor on the records that they have created', async () => {
  vi.spyOn(console, 'error').mockImplementation((_, error: Error) => (thrown = error.stack!.split('\n', 2).join()))
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const undoes = (name: string) => Number(/del|remove|quit|exit|out|off|cancel|dissol|transfer/i.test(name))
  const operations = (await allOperations())
    .filter(([, operation]) => isAnswered(operation))
    .sort(([a], [b]) => undoes(a) - undoes(b))
  const again: (() => Promise<unknown>)[] = []
  for (const [name, operation] of operations)
    for (const me of [undefined, people[1], people[2]]) {
      const credential = logIn(me)
      const send = (arg: Bag) => call(name, operation, arg, credential())
      read.clear()
      const sound = await furthest(send, plausible(me))
      for (const member of read) for (const value of malformed) await send({ ...sound, [member]: value })
      if (operation.method === 'GET') again.push(() => send({ ...sound, q: '房', keyword: '房' }))
    }
  for (const send of again) await send()
  expect([...broken]).toEqual([])
}, 900_000)

it.each([
  ['GET', '/oss/%'],
  ['POST', '/app/v1/file/upload'],
  ['POST', '/_platform/oss/bucket'],
  ['POST', '/_platform/pay'],
  ['POST', '/_platform/login/qq'],
  ['POST', '/_platform/cloud/getPhoneNumber'],
  ['GET', '/protocol/constructor.html'],
  ['GET', '/oss/seed/constructor.webp'],
])('refuses a malformed %s %s', async (method, path) => {
  const headers = { authorization: issueCredential(startSession(people[0]!)).token }
  const { status } = await app.request(path, { method, headers })
  expect(Math.floor(status / 100)).toBe(4)
})

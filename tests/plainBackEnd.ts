/** Stands for any other back end: it lacks the local back end's additions to the interface, and lies on another host
 *  than the app. Tests tagged `@plain` run with it, too. */
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { app, listen } from '../server/app'
import { frameHandlers, onFrame } from '../server/chatSocket'
import { chatsOf, markRead, numberedMessages } from '../server/data/chats'
import { groups } from '../server/data/groups'
import { frameKind } from '../src/model/chat'

type Fields = Record<string, unknown>

const PAGE_SIZE = 8
const HEARTBEAT_ANSWER = 1002

const fields = (names: string) => new Set(names.split(' '))
/** Fields that only the local back end has in requests (`unknown`) and in answers (`unsent`). The plain back end
 *  removes them. */
const unknown = fields('edits writing')
const unsent = fields('edits writing is_shut_out is_open has_pay_password is_refused block_uid account_name editable')
function without(names: Set<string>, value: unknown): unknown {
  if (Array.isArray(value)) return value.map((one) => without(names, one))
  if (!value || typeof value !== 'object') return value
  const left = Object.entries(value).filter(([name]) => !names.has(name))
  return Object.fromEntries(left.map(([name, one]) => [name, without(names, one)]))
}

const emptied = (names: string, value: unknown = ''): Fields =>
  Object.fromEntries(names.split(' ').map((name) => [name, value]))
/** Operations that replace the whole stored record: the operation's path, and the record's fields with their empty
 *  values. A field that the app doesn't send becomes empty. */
const records: [path: RegExp, empty: Fields][] = [
  [
    /^\/news\/[\w-]+\/edit$/,
    { ...emptied('title contnet address_name'), ...emptied('cover file topic classification at_users', []) },
  ],
  [/^\/mechanism\/client\/\d+$/, emptied('name sex phone score from group DKQK demand')],
  [
    /^\/room\/ershoufang\/[\w-]+\?LRLX=shangban$/,
    {
      room: emptied('XM SJ ZJ MJ SJ_price ZJ_price YZSFZ BQ'),
      rent: emptied('YJ JZPL ZDZQ ZCZQ QZSJ ZJNZZPL ZJNZCGDJE ZXMZQ ZRFQK JTJE'),
    },
  ],
]
function whole(sent: Fields, empty: Fields = {}): Fields {
  const parts = Object.entries(sent).map(([name, value]) => {
    const part = empty[name]
    const isRecord = part && typeof part === 'object' && !Array.isArray(part)
    return [name, isRecord ? whole(value as Fields, part as Fields) : value]
  })
  return { ...empty, ...Object.fromEntries(parts) }
}

const policy = {
  'access-control-allow-origin': '*',
  // Uploads of documents send `uid`, `client` and `accountid`.
  'access-control-allow-headers': 'authorization, content-type, uid, client, accountid',
  'access-control-allow-methods': 'GET, POST, PUT, DELETE',
}

const answer = app.fetch
async function answerCall(request: Request, url: URL): Promise<Response> {
  const { searchParams: query } = url
  // Pages have 8 rows here, unless the app asks for more than 10.
  if (query.has('page') && !(Number(query.get('limit')) > 10)) query.set('limit', String(PAGE_SIZE))
  const { method, headers } = request
  const path = (url.pathname + url.search).replace('/app/v2', '')
  const text = await request.text()
  const sent: Fields | undefined = text ? JSON.parse(text) : undefined
  const body =
    sent && JSON.stringify(whole(without(unknown, sent) as Fields, records.find(([record]) => record.test(path))?.[1]))
  const came = await answer(new Request(url, { method, headers, body }))
  const group = path === '/im/editgroup' && groups.find(({ id }) => id === sent?.imid)
  if (group && came.ok) group.members = JSON.parse(String(sent!.userList ?? JSON.stringify(group.members)))
  return Response.json(without(unsent, await came.json()), { status: came.status, headers: policy })
}

// This back end doesn't confirm messages that are sent from pages outside the chat (`frameKind.card`). It answers them
// like a heartbeat, and the app ignores that answer.
frameHandlers.get(frameKind.card)!.answer = HEARTBEAT_ANSWER
// It stores a repeated message twice.
for (const kind of [frameKind.message, frameKind.card]) {
  const handler = frameHandlers.get(kind)!
  const { hear } = handler
  handler.hear = (me, sent) => {
    numberedMessages.clear()
    return hear(me, sent)
  }
}
onFrame(frameKind.readAll, (me) => {
  for (const chat of chatsOf(me)) markRead(chat, me)
  return { data: true }
})

const files = new Hono().use(serveStatic({ root: 'dist' }))
async function giveOut(request: Request, host: string): Promise<Response> {
  const file = await files.fetch(request)
  const type = file.headers.get('content-type') ?? ''
  if (!/html|javascript/.test(type)) return file
  // Sets the back end's address in these two places of the built app.
  const text = (await file.text())
    .replace('{BASE_URL:', `{VITE_API_HOST:"${host}",BASE_URL:`)
    .replace('})("",', `})("${host}",`)
  return new Response(text, { headers: { 'content-type': type } })
}

app.fetch = async (request, ...rest) => {
  const url = new URL(request.url)
  // The app is loaded from 127.0.0.1, but must send its requests to `localhost`. So 127.0.0.1 gives browsers nothing
  // but files. The test's own requests, such as to log in, have no `sec-fetch-mode` header and work on both hosts.
  if (url.hostname !== 'localhost' && request.headers.has('sec-fetch-mode'))
    return giveOut(request, `http://localhost:${url.port}`)
  if (request.method === 'OPTIONS') return new Response(null, { status: 204, headers: policy })
  return /^\/(app\/v2|api)\//.test(url.pathname) ? answerCall(request, url) : answer(request, ...rest)
}

/** The tests start this back end with `listen`. */
export { listen }

import { expect, test } from 'vitest'
import { del, endpoint, get, post, prepare, sendThrough, type Bag, type Call, type Operation } from './endpoint'
import * as login from './login'
import * as mine from './mine'
import * as news from './news'
import * as organize from './organize'
import * as user from './user'

const list = get.params<Bag>('/circle/{circle}/card')
const search = get.params<Bag>('/news/query?search={search}&page={page}')
const bare = get.path<unknown>('/data/news/:{value}')
const notes = post.built<Bag>('/news/of_view')

const sent: [string, Operation<never>, unknown, Omit<Partial<Call>, 'method' | 'template'>][] = [
  [
    'only `params` becomes the query',
    list,
    { circle: 12, page: 3, params: { page: 2 } },
    { path: '/circle/12/card?page=2' },
  ],
  ['no `params`, no query', list, { circle: 12, page: 2 }, { path: '/circle/12/card' }],
  ['a carried query goes on', search, { search: 'a', params: { x: 1 } }, { path: '/news/query?search=a&x=1' }],
  [
    'a typed value stays one value',
    search,
    { search: 'A&B 张?', page: 1 },
    { path: '/news/query?search=A%26B%20%E5%BC%A0%3F&page=1' },
  ],
  ['half an emoji is replaced', search, { search: '好\ud83d' }, { path: '/news/query?search=%E5%A5%BD%EF%BF%BD' }],
  ['a value can open no path', get.path<Bag>('/news/{new}'), { new: 'a/../b' }, { path: '/news/a%2F..%2Fb' }],
  ['nested members fill holes', get.path<Bag>('/info/{info.id}'), { info: { id: 0 } }, { path: '/info/0' }],
  ['a glued value may be empty', bare, '', { path: '/data/news/:' }],
  ['a bare 0 is a value', bare, 0, { path: '/data/news/:0' }],
  [
    'the whole object is the query',
    get.object<Bag>('/q/{a}'),
    { a: 1, b: '', c: null, d: false },
    { path: '/q/1?a=1&b=&d=false' },
  ],
  [
    'a built query has no empty pairs',
    notes,
    { page: 3, type: '', uid: 0, x: undefined },
    { path: '/news/of_view?page=3&uid=0' },
  ],
  ['nor a mark without pairs', notes, { page: '' }, { path: '/news/of_view' }],
  [
    'the body is the whole object',
    del.body<Bag>('/user/message/{id}'),
    { id: 5, params: 'x' },
    { path: '/user/message/5', body: { id: 5, params: 'x' } },
  ],
  ['an empty body is an object', post.body<Bag>('/order'), undefined, { path: '/order', body: {} }],
  ['a path call has no body', post.path<unknown>('/user/auth/logout'), { a: 1 }, { path: '/user/auth/logout' }],
  [
    'a made body',
    post.own<number>('/user/recharge', (price) => ({ price })),
    6,
    { path: '/user/recharge', body: { price: 6 } },
  ],
  [
    'a chosen template',
    post.body<Bag>((a) => (a.home ? '/a?k={k}' : '/b')),
    { home: 1, k: 2 },
    { path: '/a?k=2', body: { home: 1, k: 2 } },
  ],
  [
    'a header of its own',
    endpoint<void, void>('POST', '/switch', { headers: { 'x-identity': 'person' } }),
    undefined,
    { path: '/switch', headers: { 'x-identity': 'person' } },
  ],
]

test.each(sent)('%s', (_, operation, arg, call) => {
  const before = structuredClone(arg)
  const { method: _method, template: _template, ...rest } = prepare(operation, arg as never)
  expect(rest).toEqual(call)
  expect(arg).toEqual(before)
})

test.each([[{}], [{ new: null }], [{ new: '' }], [{ new: '.' }], [{ new: '..' }]])(
  'a segment filled from %j fails the call, and nothing is sent',
  async (arg) => {
    const calls: Call[] = []
    sendThrough(async (call) => calls.push(call))
    await expect(get.path<Bag>('/news/{new}/comments')(arg)).rejects.toThrow('new')
    expect(calls).toEqual([])
  },
)

test('request options stay off the wire', () => {
  const options = { quiet: true }
  expect(prepare(get.params('/a'), { params: { b: 1 } }, options).path).toBe('/a?b=1')
  expect(prepare(post.body('/a'), { b: 1 }, options)).toMatchObject({ path: '/a', body: { b: 1 }, options })
})

test.each([
  ['login', login, 15],
  ['organize', organize, 3],
  ['user', user, 173],
  ['news', news, 107],
  ['mine', mine, 17],
])('%s has lost none of its operations', (_, module, count) => {
  expect(Object.keys(module).length).toBeGreaterThanOrEqual(count)
})

/** What the back end does for every operation of `src/api`. */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { prepare, type Bag } from '../src/api/endpoint'
import * as news from '../src/api/news'
import * as room from '../src/api/room'
import { readPage } from '../src/utils/answers'
import { allOperations } from '../tests/operations'
import { BROKEN, dispatch, isAnswered, templateOf } from './answers'
import { as } from './as'
import { people } from './data/people'
import { map } from './map'
import './routes'
import { issueCredential, startSession } from './sessions'

/** Arguments for the placeholders of a path: `/project/{id}/info/{info.id}` gives `{ id: 1, info: { id: 1 } }`. */
function membersOf(template: string): Bag {
  const arg: Bag = {}
  for (const [, name = ''] of template.matchAll(/\{([^}]+)\}/g)) {
    const path = name.split('.')
    const last = path.pop()!
    const owner = path.reduce<Bag>((at, key) => (at[key] ??= {}) as Bag, arg)
    owner[last] = 1
  }
  return arg
}

it('refuses an invalid credential instead of treating the caller as a guest', async () => {
  const admitted: string[] = []
  for (const [name, operation] of await allOperations()) {
    if (!isAnswered(operation)) continue
    const path = templateOf(operation)
      .replace(/\{[^}]+\}/g, '1')
      .split('?')[0]!
    const { status } = await dispatch({
      method: operation.method,
      path,
      query: {},
      body: {},
      authorization: 'Bearer gone',
    })
    if (status !== 401) admitted.push(name)
  }
  expect(admitted).toEqual([])
})

it('answers every operation without an internal error, for all kinds of callers', async () => {
  const broken: string[] = []
  for (const [name, operation] of await allOperations()) {
    const template = typeof operation.template === 'function' ? operation.template({}) : operation.template
    const arg = template.includes('{value}') ? (1 as unknown as Bag) : membersOf(template)
    const call = prepare(operation, arg)
    const url = new URL(call.path, 'http://local/')
    if (!isAnswered(operation)) {
      const { status } = (await (await map.request(call.path)).json().catch(() => ({}))) as { status?: string }
      if (status !== '1') broken.push(name)
      continue
    }
    for (const phone of ['', '13800000001', '13800000003']) {
      const user = people.find((one) => one.phone === phone)
      const { token = '' } = user ? issueCredential(startSession(user)) : {}
      const { status, body } = await dispatch({
        method: call.method,
        path: url.pathname,
        query: Object.fromEntries(url.searchParams),
        body: call.body,
        authorization: `Bearer ${token}`,
      })
      // Only the text `BROKEN` shows a crash, since some intended refusals also have status 500.
      if (status === 501 || (body as { message?: string } | null)?.message === BROKEN) broken.push(`${name}, ${phone}`)
    }
  }
  expect(broken).toEqual([])
})

it('has the name of every operation in the file that answers it', async () => {
  const files = ['routes', 'map'].flatMap((folder) => {
    const here = new URL(`./${folder}/`, import.meta.url)
    const names = readdirSync(here, { recursive: true, encoding: 'utf8' }).filter((name) =>
      /(?<!\.test)\.ts$/.test(name),
    )
    return names.map((name) => readFileSync(new URL(name, here), 'utf8'))
  })
  const named = new Set(files.flatMap((text) => text.match(/\w+/g) ?? []))
  const operations = await allOperations()
  expect(operations.map(([name]) => name.split('.').at(-1)!).filter((name) => !named.has(name))).toEqual([])
})

it('answers with other rows for the second page of a list', async () => {
  const call = as(1)
  for (const load of [
    (page: number) => call(news.homePage, { type: 'recommend', page }),
    (page: number) => call(news.homeQuestionList, { page }),
    (page: number) => call(news.searchRecommend, { search: '房', page }),
    (page: number) => call(room.getHouseCommonList, { type: 'ershoufang', page }),
    (page: number) => call(room.newProjectList, { page }),
  ]) {
    const rows = async (page: number) =>
      readPage<{ uuid?: string; id: number }>((await load(page)).body).rows.map(({ uuid, id }) => uuid ?? id)
    const [first, second] = [await rows(1), await rows(2)]
    expect([second.length > 0, second.filter((one) => first.includes(one))], `${load}`).toEqual([true, []])
  }
})

import { expect, it, vi } from 'vitest'
import type { Bag } from '@/api/endpoint'
import type { ListAnswer } from '@/model/answer'
import { optimisticUpdate } from './action'
import { usePagedList, type PagedListOptions } from './pagedList'

const resource = <T>(page: number, last: number, data: T[]) => ({
  data,
  meta: { current_page: page, last_page: last },
})

it('reads every form of list to its end, with any page size', async () => {
  const forms: ((page: number) => ListAnswer<number> & Bag)[] = [
    (page) => resource(page, 2, [page]),
    (page) => ({ data: { data: page < 3 ? [page] : [] } }),
    (page) => ({ data: { list: [page], page, pages: 2 } }),
    (page) => ({ data: [page], current_page: page, last_page: 2 }),
    (page) => ({ code: 200, list: page < 3 ? [page] : [] }),
  ]
  for (const form of forms) {
    const list = usePagedList(async ({ page }) => form(page))
    await list.reload()
    while (list.status.value === 'loadmore') await list.more()
    expect(list.rows.value).toEqual([1, 2])
  }
})

it('keeps its rows when a page fails, and loads that page again only on a retry', async () => {
  let broken = false
  const list = usePagedList<number>(async ({ page }) =>
    broken ? ({ message: 'no list' } as never) : resource(page, 3, [page]),
  )
  await list.reload()
  broken = true
  await list.more()
  expect([list.rows.value, list.failed.value, list.status.value]).toEqual([[1], true, 'loadmore'])
  broken = false
  await list.more()
  expect(list.rows.value).toEqual([1])
  await list.retry()
  expect(list.rows.value).toEqual([1, 2])
})

it('reloads rows that were liked or removed while a page was loading', async () => {
  let stored = ['old', 'other']
  let late = Promise.resolve()
  const list = usePagedList(async () => {
    const read = stored
    await late
    return resource(1, 1, read)
  })
  await list.reload()
  async function readDuring(change: () => unknown) {
    let answer = () => {}
    late = new Promise((resolve) => (answer = resolve))
    const reading = list.reload()
    await change()
    answer()
    await reading
    return list.rows.value
  }
  const like = async () => void (stored = ['liked', 'other'])
  expect(await readDuring(() => optimisticUpdate('row', () => () => {}, like))).toEqual(['liked', 'other'])
  const removeAll = () => {
    stored = []
    list.remove(() => true)
  }
  expect(await readDuring(removeAll)).toEqual([])
})

it('reloads a further page if an author was blocked while it was loading', async () => {
  let written = ['his', 'hers', 'his', 'hers']
  let late = Promise.resolve()
  const list = usePagedList(
    async ({ page }) => {
      const read = written.slice(2 * page - 2, 2 * page)
      await late
      return { data: read }
    },
    { limit: 2 },
  )
  await list.reload()
  let answer = () => {}
  late = new Promise((resolve) => (answer = resolve))
  const reading = list.more()
  written = ['hers', 'hers']
  list.rows.value = list.rows.value.filter((by) => by !== 'his')
  answer()
  await reading
  expect(list.rows.value).toEqual(['hers', 'hers'])
})

it('shows the answer to the latest request, and a repeated row once', async () => {
  const answers: ((answer: ListAnswer<number>) => void)[] = []
  const list = usePagedList<number>(() => new Promise((resolve) => answers.push(resolve)), { key: (row) => row })
  const [old, now] = [list.reload(), list.reload()]
  answers[1]!(resource(1, 2, [1, 2]))
  answers[0]!(resource(1, 2, [9]))
  await Promise.all([old, now])
  const more = list.more()
  answers[2]!(resource(2, 2, [2, 3]))
  await more
  expect(list.rows.value).toEqual([1, 2, 3])
})

/** Nine rows in pages of three, whatever limit is asked for. */
function served(options: PagedListOptions<number> = {}) {
  const server = { rows: [1, 2, 3, 4, 5, 6, 7, 8, 9] }
  const list = usePagedList(
    async ({ page }) => resource(page, Math.ceil(server.rows.length / 3), server.rows.slice(page * 3 - 3, page * 3)),
    options,
  )
  return { server, list }
}
const key = (row: number) => row

it.each([
  { gone: [2], key, onServer: true },
  { gone: [2], key, onServer: false },
  { gone: [2], onServer: true },
  { gone: [1, 2, 4, 6], onServer: true },
  { gone: [1, 2, 3, 4, 5, 6], key, onServer: true },
])('neither skips nor repeats a row after a removal: %o', async ({ gone, key, onServer }) => {
  const { server, list } = served({ key })
  const left = server.rows.filter((row) => !gone.includes(row))
  await list.reload()
  await list.more()
  if (onServer) server.rows = left
  list.remove((row) => gone.includes(row))
  await vi.waitFor(() => expect(list.status.value).not.toBe('loading'), 10_000)
  while (list.status.value === 'loadmore') await list.more()
  expect(list.rows.value).toEqual(left)
})

it('reloads all loaded pages, and continues after them', async () => {
  const { server, list } = served()
  await list.reload()
  await list.more()
  server.rows[4] = 50
  await list.reloadAll()
  expect(list.rows.value).toEqual([1, 2, 3, 4, 50, 6])
  await list.more()
  expect([list.rows.value.length, list.status.value]).toEqual([9, 'nomore'])
})

it('reaches its end after many rows have been added at the server’s top', async () => {
  const { server, list } = served({ key })
  server.rows = Array.from({ length: 21 }, (_, at) => at)
  await list.reload()
  for (let page = 2; page <= 5; page++) await list.more()
  server.rows.unshift(...Array.from({ length: 12 }, (_, at) => 100 + at))
  while (list.status.value === 'loadmore') await list.more()
  expect(list.rows.value).toHaveLength(21)
})

it('shows a row that the page has added once, and ends when the server repeats its pages', async () => {
  const list = usePagedList(async ({ page }) => ({ data: [Math.min(page, 3)] }), { key })
  await list.reload()
  list.rows.value = [3, ...list.rows.value]
  while (list.status.value === 'loadmore') await list.more()
  expect(list.rows.value).toEqual([3, 1, 2])

  const load = vi.fn(async ({ page }) => ({ data: page < 9 ? [1] : [] }))
  await usePagedList(load, { key, wanted: () => false }).reload()
  expect(load.mock.calls.length).toBeLessThan(9)
})

it('skips pages without a matching row', async () => {
  const pages = [[1, 3], [5, 7], [8, 9], []]
  const list = usePagedList(async ({ page }) => ({ data: pages[page - 1] }), {
    limit: 2,
    wanted: (row) => row % 2 === 0,
  })
  await list.reload()
  expect([list.rows.value, list.state.value]).toEqual([[8], 'shown'])
})

import { expect, it } from 'vitest'
import { usePagedList } from './pagedList'

const resource = (page: number, last: number, data: number[]) => ({
  data,
  meta: { current_page: page, last_page: last },
})

it('reads every form of list to its end', async () => {
  const forms: ((page: number) => unknown)[] = [
    (page) => resource(page, 2, [page]),
    (page) => ({ data: { data: page < 3 ? [page] : [] } }),
    (page) => ({ data: { list: [page], page, pages: 2 } }),
    (page) => ({ data: [page], current_page: page, last_page: 2 }),
    (page) => ({ code: 200, list: page < 3 ? [page] : [] }),
  ]
  for (const form of forms) {
    const list = usePagedList<number>(async ({ page }) => form(page), { limit: 1 })
    await list.reload()
    while (list.status.value === 'loadmore') await list.more()
    expect(list.rows.value).toEqual([1, 2])
  }
})

it('keeps what came when a page fails, and asks for the same page again', async () => {
  let broken = false
  const list = usePagedList<number>(async ({ page }) => (broken ? { message: 'no list' } : resource(page, 3, [page])))
  await list.reload()
  broken = true
  await list.more()
  expect([list.rows.value, list.failed.value, list.status.value]).toEqual([[1], true, 'loadmore'])
  broken = false
  await list.more()
  expect(list.rows.value).toEqual([1, 2])
})

it('lets only the latest request decide, and shows a row that comes twice once', async () => {
  const answers: ((answer: unknown) => void)[] = []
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

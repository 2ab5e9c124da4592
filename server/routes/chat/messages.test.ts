import { expect, it } from 'vitest'
import {
  dynamicList,
  messageReadAll,
  mobileContacts,
  newsstatistics,
  noticeMessageList,
  notifyType,
} from '../../../src/api/user'
import { pages } from '../../../src/pages'
import { as } from '../../as'

const reader = as(1)

it.each([1, 2] as const)('includes a post, a home and a project in the first two pages of feed %i', async (action) => {
  const answers = await Promise.all([1, 2].map((page) => reader(dynamicList, { uid: 0, action, page })))
  const rows = answers.flatMap(({ body }) => body.data.data)
  for (const kind of ['circle', 'handHouse', 'project'] as const) expect(rows.some((row) => row[kind])).toBe(true)
})

it('counts only unread notices, and links every notice to an existing page', async () => {
  const read = async (type: 'NOTIFY' | 'PUSH' | 'DYNAMIC', is_read: '0' | '1') =>
    (await reader(notifyType, { type, is_read })).body.data
  expect((await reader(newsstatistics)).body.data.notice).toBe((await read('NOTIFY', '0')).length)
  const all = await Promise.all(
    (['NOTIFY', 'PUSH', 'DYNAMIC'] as const).flatMap((type) => [read(type, '0'), read(type, '1')]),
  )
  expect(new Set(all.flat().map(({ id }) => id)).size).toBe(55)
  expect(all.flat().filter(({ path }) => !pages.some((page) => `/${page.path}` === path.split('?')[0]))).toEqual([])

  const mentions = (await reader(noticeMessageList, { type: 'call_me' })).body.data
  expect([mentions.length, mentions.some(({ data }) => data.notify_flag === 4)]).toEqual([25, true])
  for (const account of [1, 2, 3]) expect((await as(account)(mobileContacts)).body.list).toHaveLength(6)
})

it('marks only the shown messages as read, not newer ones', async () => {
  const unread = async () =>
    (await reader(noticeMessageList, { type: 'notify' })).body.data.flatMap(({ id, read_at }) => (read_at ? [] : id))
  const [newest, ...older] = await unread()
  expect(older).not.toEqual([])
  await reader(messageReadAll, { type_flag: 'notify', message_id: older[0]! })
  expect(await unread()).toEqual([newest])
})

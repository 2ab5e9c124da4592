/*
 * Checks notices, mentions, feeds and chat counts by calling the API operations as sample
 * accounts, mostly account 1. Some expectations come from the server's data modules, imported
 * directly, others from what the API returned a moment before. The tests share that data in memory
 * and change it by muting, reading, pinning and deleting, so a later test sees what an earlier one
 * left behind.
 */
import { expect, it } from 'vitest'
import {
  delMessage,
  dynamicList,
  messageCountNum,
  messageRead,
  messageReadAll,
  messageTop,
  mobileContacts,
  newsstatistics,
  noticeMessageList,
  notifyType,
} from '../../../src/api/user'
import { pages } from '../../../src/pages'
import { as } from '../../as'
import { chatsOf, conversationsOf, sideOf } from '../../data/chats'
import { people } from '../../data/people'

const reader = as(1)

it.each([1, 2] as const)('includes a post, a home and a project in the first two pages of feed %i', async (action) => {
  const answers = await Promise.all([1, 2].map((page) => reader(dynamicList, { uid: 0, action, page })))
  const rows = answers.flatMap(({ body }) => body.data.data)
  for (const kind of ['circle', 'handHouse', 'project'] as const) expect(rows.some((row) => row[kind])).toBe(true)
})

it('counts only unread notices, and links every notice to an existing page', async () => {
  const read = async (type: 'NOTIFY' | 'PUSH' | 'DYNAMIC', is_read: '0' | '1') =>
    (await reader(notifyType, { type, is_read })).body.data
  // Two routes must agree: the counter and the length of the unread list.
  expect((await reader(newsstatistics)).body.data.notice).toBe((await read('NOTIFY', '0')).length)
  const all = await Promise.all(
    (['NOTIFY', 'PUSH', 'DYNAMIC'] as const).flatMap((type) => [read(type, '0'), read(type, '1')]),
  )
  // The six lists together hold 55 distinct ids, a number fixed by the sample data. Adding a
  // sample notice for this account changes it.
  expect(new Set(all.flat().map(({ id }) => id)).size).toBe(55)
  // The query is cut off before comparing, as pages are registered by bare path. Comparing with an
  // empty array makes a failure print the notices with broken links.
  expect(all.flat().filter(({ path }) => !pages.some((page) => `/${page.path}` === path.split('?')[0]))).toEqual([])

  const mentions = (await reader(noticeMessageList, { type: 'call_me' })).body.data
  expect([mentions.length, mentions.some(({ data }) => data.notify_flag === 4)]).toEqual([25, true])
  for (const account of [1, 2, 3]) expect((await as(account)(mobileContacts)).body.list).toHaveLength(6)
})

it('counts the chats with unread messages, except muted ones', async () => {
  const me = people[0]!
  const unread = conversationsOf(me).filter(({ unread_count }) => unread_count)
  const count = async () => (await reader(messageCountNum)).body.data.chat
  // More than one unread chat is needed, so that the count after muting is still above zero.
  expect([unread.length > 1, await count()]).toEqual([true, unread.length])
  sideOf(
    chatsOf(me).find(({ id }) => id === unread[0]!.id)!,
    me,
  ).muted = true
  expect(await count()).toBe(unread.length - 1)
})

it('marks only the shown messages as read, not newer ones', async () => {
  const unread = async () =>
    (await reader(noticeMessageList, { type: 'notify' })).body.data.flatMap(({ id, read_at }) => (read_at ? [] : id))
  // The first unread notice counts as the newest, so marking up to older[0] must leave exactly
  // that one.
  const [newest, ...older] = await unread()
  expect(older).not.toEqual([])
  await reader(messageReadAll, { type_flag: 'notify', message_id: older[0]! })
  expect(await unread()).toEqual([newest])
})

it('reads, pins and deletes only the chosen message, and only for its recipient', async () => {
  const agent = as(2)
  const list = async () => (await agent(noticeMessageList, { type: 'call_me' })).body.data
  const unread = async () => (await agent(messageCountNum)).body.data
  const [before, counts] = [await list(), await unread()]
  // The last unread mention is taken, and must not already be first, or pinning it would prove
  // nothing.
  const chosen = before.findLast(({ read_at }) => !read_at)!
  const message_id = chosen.id
  expect(before.indexOf(chosen)).toBeGreaterThan(0)
  expect(counts.call_me).toBe(before.filter(({ read_at }) => !read_at).length)
  // Account 1 tries before the recipient acts, so the 404 stems from ownership and not from an
  // earlier deletion.
  for (const operation of [messageRead, messageTop, delMessage])
    expect((await reader(operation, { message_id })).status).toBe(404)
  await agent(messageRead, { message_id })
  // Comparing the whole object also shows that the other counters stay put.
  expect(await unread()).toEqual({ ...counts, call_me: counts.call_me! - 1 })
  const others = before.filter((one) => one !== chosen)
  await agent(messageTop, { message_id })
  expect((await list()).map(({ id }) => id)).toEqual([message_id, ...others.map(({ id }) => id)])
  await agent(delMessage, { message_id })
  // The full rows are compared, so a read or pin that spilled over to a neighbour would show here.
  expect(await list()).toEqual(others)
})

import { expect, it } from 'vitest'
import * as news from '../../../src/api/news'
import { as } from '../../as'
import { messages } from '../../data/messages'
import { items, newItem } from '../../data/news'
import { people } from '../../data/people'
import { follows } from '../../data/relations'

const [guest, reader, agent, author, stranger] = [as(0), as(1), as(2), as(3), as(9)]
type Call = typeof guest

/** Publishes an article by `author`, with three comments. */
async function discussed() {
  const item = newItem({ news_type: 0, by: people[2]!.id, title: '一篇', body: '正文' })
  items.unshift(item)
  const about = { new: item.uuid }
  const read = async (call: Call = guest) => (await call(news.homeComment, about)).body.data
  for (const [call, message] of [
    [reader, '读者先说'],
    [agent, '经纪人说'],
    [reader, '读者又说'],
  ] as const)
    await call(news.writeComment, { ...about, type: 'comment', message })
  const idOf = async (text: string) => (await read()).find((one) => one.comment_content === text)!.id
  return { about, read, idOf, texts: async () => (await read()).map((one) => one.comment_content).toSorted() }
}

it.each([
  ['its writer', 200, agent],
  ['the article’s author', 200, author],
  ['another reader', 403, reader],
  ['a guest', 401, guest],
] as const)('answers the deletion of a comment by %s with %i, and deletes no other', async (_, status, call) => {
  const { idOf, texts } = await discussed()
  expect((await call(news.delectComment, { comment: await idOf('经纪人说') })).status).toBe(status)
  expect(await texts()).toEqual([...(status === 200 ? [] : ['经纪人说']), '读者先说', '读者又说'])
})

it('puts a reply below the comment that it answers, and deletes it together with that', async () => {
  const { about, read, idOf, texts } = await discussed()
  const comment_id = await idOf('经纪人说')
  await author(news.replyComment, { ...about, type: 'reply', comment_id, message: '作者答' })
  expect(messages[0]).toMatchObject({ to: people[1]!.id, title: '回复' })
  const [reply] = (await guest(news.homeComment2, { ...about, page: comment_id })).body.data
  expect(reply).toMatchObject({ comment_content: '作者答', comment_user: { comment_user_id: people[2]!.id } })
  await reader(news.replyComment, { ...about, type: 'reply', comment_id: reply!.id, message: '再问' })
  const answers = (await read()).map(({ comment_content, priview }) => [comment_content, priview!.length])
  expect(answers.toSorted()).toEqual([
    ['经纪人说', 2],
    ['读者先说', 0],
    ['读者又说', 0],
  ])
  const answered = (await read()).find(({ id }) => id === comment_id)!
  expect(answered.priview).toMatchObject([
    { comment_content: '作者答', parent_user_nickname: people[1]!.nickname },
    { comment_content: '再问', parent_user_nickname: people[2]!.nickname },
  ])
  await agent(news.delectComment, { comment: comment_id })
  expect(await texts()).toEqual(['读者先说', '读者又说'])
})

it('counts a like for one comment, and marks it for the user who has given it', async () => {
  const { read, idOf } = await discussed()
  const comment = await idOf('经纪人说')
  await reader(news.likeComment, { comment, type: 'like' })
  const likes = async (call: Call) =>
    (await read(call)).map(({ id, is_like, like_count }) => [id === comment, is_like, like_count]).toSorted()
  const others = [
    [false, 0, 0],
    [false, 0, 0],
  ]
  expect(await likes(reader)).toEqual([...others, [true, 1, 1]])
  expect(await likes(agent)).toEqual([...others, [true, 0, 1]])
  await reader(news.likeComment, { comment, type: 'unlike' })
  expect(await likes(reader)).toEqual([...others, [true, 0, 0]])
})

it('lets only the author pin a comment, which then stands first', async () => {
  const { about, read, idOf } = await discussed()
  const pin = async (call: Call, type: 'topcomment' | 'untopcomment') =>
    (await call(news.TopComment, { ...about, type, comment_id: await idOf('读者先说') })).status
  const pinned = async () => {
    const [first] = await read()
    return first!.comment_order ? first!.comment_content : undefined
  }
  expect([await pin(reader, 'topcomment'), await pinned()]).toEqual([403, undefined])
  expect([await pin(author, 'topcomment'), await pinned()]).toEqual([200, '读者先说'])
  expect([await pin(author, 'untopcomment'), await pinned()]).toEqual([200, undefined])
})

it.each([
  ['everybody', 0, [200, 200, 200]],
  ['followers of the author', 1, [403, 200, 403]],
  ['users whom the author follows', 2, [403, 403, 200]],
] as const)('takes comments from %s', async (_, comment_user, statuses) => {
  const [writer, fan, followed] = [people[20]!, people[21]!, people[22]!]
  for (const one of [people[8]!, fan, followed]) {
    follows.set(one, writer.id, one === fan)
    follows.set(writer, one.id, one === followed)
  }
  Object.assign(writer, { comment_user })
  const item = newItem({ news_type: 0, by: writer.id, title: '一篇', body: '正文' })
  items.unshift(item)
  const say = async (call: Call, message = '说一句') =>
    (await call(news.writeComment, { new: item.uuid, type: 'comment', message })).status
  expect([await say(stranger), await say(as(22)), await say(as(23))]).toEqual(statuses)
  expect((await guest(news.homeComment, { new: item.uuid })).body.data).toHaveLength(
    statuses.filter((status) => status === 200).length,
  )
  item.price = 5
  expect([await say(as(22)), await say(as(21)), await say(as(21), ' ')]).toEqual([403, 200, 422])
})

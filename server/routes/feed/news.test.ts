import { expect, it } from 'vitest'
import * as commodity from '../../../src/api/commodity'
import * as lookup from '../../../src/api/lookup'
import * as mine from '../../../src/api/mine'
import * as news from '../../../src/api/news'
import * as payment from '../../../src/api/payment'
import { noticeMessageList as mentioned, updateUser } from '../../../src/api/user'
import { toFeedItem, type FeedItem } from '../../../src/model/feed'
import type { Message } from '../../../src/model/message'
import type { NewsItem, NewsThread } from '../../../src/model/news'
import { listingStatus } from '../../../src/model/room'
import { heat } from '../../../src/model/tracking'
import { as } from '../../as'
import { isShownOutside, posts } from '../../data/circlePosts'
import { messages, wordsOf } from '../../data/messages'
import { answersTo, itemOf, items, newItem, newPoll, purchases, type Item } from '../../data/news'
import { plainBody } from '../../data/newsViews'
import { isWanted } from '../../data/newsRights'
import { people } from '../../data/people'
import { findSale, placeSale } from '../../data/orders'
import { markPaid } from '../../data/payments'
import { estates } from '../../data/projects'
import { onShelf, rooms, rowOf } from '../../data/rooms'
import { wares } from '../../data/wares'

const [guest, reader, agent] = [as(0), as(1), as(2)]

type Call = typeof guest
const feed = async (call: Call, page = 1) =>
  (await call(news.homeRecommendNewsList, { page, uid: 0 })).body.data.data.recommend.flat() as FeedItem[]
const detail = async (call: Call, { uuid }: Pick<Item, 'uuid'>) =>
  (await call(news.particulars, { new: uuid })).body as NewsItem

it('shows a like in every list, only to the user who has given it', async () => {
  const [first] = await feed(reader)
  const item = { new: first!.uuid! }
  const like = (call: Call, type: 'like' | 'unlike' | 'dislike') => call(news.homeLike, { ...item, type })
  await like(reader, 'like')
  await like(reader, 'like')

  const after = (await feed(reader))[0]!
  expect(after).toMatchObject({ is_like: 1, like_number: first!.like_number + 1 })
  expect(await detail(reader, { uuid: item.new })).toMatchObject({ is_like: 1, like_count: after.like_number })
  const liked = (await reader(news.browseFavoritesList.of_like, { page: 1 })).body.data
  expect(liked[0]!.news.uuid).toBe(item.new)
  for (const other of [guest, agent]) {
    expect(await detail(other, { uuid: item.new })).toMatchObject({ is_like: 0, like_count: after.like_number })
  }
  for (const takeBack of ['unlike', 'dislike'] as const) {
    await like(reader, takeBack)
    expect((await feed(reader))[0]).toMatchObject({ is_like: 0, like_number: first!.like_number })
    await like(reader, 'like')
  }
})

it('puts items of the reader’s interests first, with unchanged kinds at each place', async () => {
  const fresh = as(4)
  const everybodys = await feed(fresh)
  await fresh(updateUser, { interest: '房贷理财、公积金' })
  const own = await feed(fresh)
  expect(own.map(({ newsType }) => newsType)).toEqual(everybodys.map(({ newsType }) => newsType))
  const [article] = own
  expect(items.find(({ id }) => id === article!.id)!.classification.map(({ title }) => title)).toContain('房贷理财')
})

it('keeps a reported item in the feed under its name, and refuses a report about nothing', async () => {
  const room = rooms.find(onShelf)!
  const post = posts.find((one) => isShownOutside(one, undefined))!
  const report = async (news_type: 1 | 2 | 3, news_id: string | number) =>
    (await agent(lookup.infoReport, { news_type, news_id, report_desc: '内容低质' })).status
  expect([await report(3, room.uuid), await report(2, post.id), await report(1, 'gone')]).toEqual([200, 200, 404])
  const own = (await agent(news.userReport, {})).body.data
  expect(own.map(({ title }) => title)).toEqual([expect.stringContaining(post.content.slice(0, 100)), room.name])
  expect(own[0]).toMatchObject({ report_reason1: '内容低质', report_desc: '' })
})

it('lets a guest read the whole feed without repetitions, but not act', async () => {
  const entries: unknown[] = []
  for (let page = 1; entries.length === (page - 1) * 10; page++) {
    const { recommend } = (await guest(news.homeRecommendNewsList, { page, uid: 0 })).body.data.data
    entries.push(...recommend.map((entry) => (Array.isArray(entry) || entry.uuid) ?? `${entry.newsType} ${entry.id}`))
    if (page === 2) expect(recommend.some(Array.isArray)).toBe(true)
  }
  const once = entries.filter((key) => key !== true)
  expect(once.length).toBeGreaterThan(350)
  expect(new Set(once).size).toBe(once.length)
  const { uuid = '', comment_number } = (await feed(guest))[0]!
  expect((await guest(news.homeComment, { new: uuid })).body.data.length).toBeGreaterThan(5)
  expect(comment_number).toBeGreaterThan(5)
  expect((await guest(news.homeLike, { new: uuid, type: 'like' })).status).toBe(401)
  expect((await guest(news.homeReport, { new: 'nothing' } as never)).status).toBe(401)
  expect((await reader(news.homeReport, { new: 'nothing' } as never)).status).toBe(404)
})

it('shows an answer once in the feed, and names its writer below the question', async () => {
  const question = newItem({ news_type: 3, by: people[0]!.id, title: '阳台封不封？' })
  items.unshift(question)
  expect((await feed(guest))[0]).toMatchObject({ uuid: question.uuid, answer: null })
  const answer = newItem({ news_type: 4, by: people[2]!.id, title: question.title, question: question.id })
  items.unshift(answer)
  const titled = (await feed(guest)).filter(({ title }) => title === question.title)
  expect(titled.map(({ uuid }) => uuid)).toEqual([answer.uuid])
  const [card] = (await guest(news.homePage, { type: 'qa', page: 1 } as never)).body.data as NewsItem[]
  expect(card).toMatchObject({ uuid: question.uuid, answer: { nickname: people[2]!.nickname } })
})

it('hides paid content until it is bought', async () => {
  const item = items.find(
    ({ price, news_type, files, id }) => price && !news_type && files.length && !purchases.has(people[0], id),
  )!
  const text = plainBody(item)
  const closed = await detail(reader, item)
  expect(closed).toMatchObject({ is_charge: 3, charge_price: item.price })
  expect(closed.detail.files).toBe('')
  expect(plainBody({ ...item, body: closed.detail.contnet }).length).toBeLessThanOrEqual(text.length / 5 + 1)
  const everywhere = JSON.stringify([
    closed,
    (await reader(news.searchRecommend, { search: item.title, page: 1 })).body,
  ])
  expect(everywhere).not.toContain(text.slice(-40))

  item.price = 19.9
  const order = await reader(commodity.getNewsCommodityOrder, { order_from: 'NEWS_BUY', id: item.id })
  const placed = await reader(payment.placeOrder, {
    commodity: order.body.data.id,
    pay_type: 'wechat',
    with_news: item.uuid,
  })
  expect((await detail(reader, item)).is_charge).toBe(3)
  const sale = findSale(placed.body.data.system_order)!
  expect(sale.price).toBe(1990)
  markPaid(sale)
  const open = await detail(reader, item)
  expect(open).toMatchObject({ is_charge: 1, detail: { contnet: item.body, files: item.files.join('|-=-|') } })
  expect((await detail(guest, item)).is_charge).toBe(3)
  const latest = async (list: typeof news.userPayment) =>
    (await guest(list, { uuid: item.uuid, limit: 8 })).body.data.data[0]?.uid
  expect(await latest(news.userPayment)).toBe(people[0]!.id)
  expect(await latest(news.userAppreciate)).not.toBe(people[0]!.id)
})

it('names an anonymous author only to that author', async () => {
  const answer = items.find(({ anonymous, news_type }) => anonymous && news_type === 4)!
  const writer = people.find(({ id }) => id === answer.by)!
  const thread = (await guest(news.particulars, { new: answer.uuid })).body as NewsThread
  expect(thread.data.writer).toMatchObject({ id: 0, nickname: '匿名用户', avatar: '' })
  expect(thread.questions!.title).toBe(answer.title)
  await as(people.indexOf(writer) + 1)(news.writeComment, {
    new: answer.uuid,
    type: 'comment',
    message: '我再补充一句',
  })
  const said = (await guest(news.homeComment, { new: answer.uuid })).body.data
  expect(said[0]).toMatchObject({ comment_content: '我再补充一句', comment_user: { comment_user_id: 0 } })
  expect(JSON.stringify(said)).not.toContain(`"${writer.nickname}"`)
  await agent(lookup.userBlockNews, { block_uid: writer.id })
  expect(isWanted(answer, people[1])).toBe(true)
  expect((await agent(news.homeComment, { new: answer.uuid })).body.data[0]!.comment_content).toBe('我再补充一句')
  await agent(mine.blackUserCancel, { id: writer.id })
  const own = (await as(people.indexOf(writer) + 1)(news.particulars, { new: answer.uuid })).body as NewsThread
  expect(own.data.writer).toMatchObject({ id: writer.id, nickname: '匿名用户', avatar: '' })
  const works = (await guest(news.getPersonalHomeNewsList, { uid: writer.id, news_type: 3, page: 1 })).body
  expect(works.data.data.map(({ uuid }) => uuid)).not.toContain(answer.uuid)
})

it('names an anonymous asker neither in the answers nor in the list of those who share the question', async () => {
  const ask = { news_type: 3, title: '离婚后怎么分房？', contnet: '如题', is_release: 1, anonymous: 1 } as const
  const question = (await reader(news.homeCreate, ask)).body.uuid
  const reply = { news_type: 4, title: '', contnet: '看出资', is_release: 1, news: question } as const
  const { uuid, id } = itemOf((await agent(news.homeCreate, reply)).body.uuid)!
  await reader(news.homeShare, { new: question, type: 'share' })
  const sharers = async (who: Call) => (await who(news.newsShareList, { uuid: question, page: 1 })).body.data.length
  expect([await sharers(guest), await sharers(reader)]).toEqual([0, 1])
  await reader(news.writeComment, { new: uuid, type: 'comment', message: '谢谢，那孩子呢？' })
  const told = () => messages.find(({ item, from }) => item === id && from === people[0]!.id)
  const heard = async () => {
    const [said] = (await agent(news.homeComment, { new: uuid })).body.data
    const notices = (await agent(mentioned, { type: 'call_me' })).body.data as Message[]
    return [said?.comment_user.comment_user_nickname, notices.find((one) => one.id === told()?.id)?.message?.title]
  }
  const unnamed = ['匿名用户', '匿名用户评论了你']
  expect(await heard()).toEqual(unnamed)
  // The asker stays anonymous when liking or rewarding an answer, too.
  await reader(news.homeLike, { new: uuid, type: 'like' })
  const { commodity: ware } = (await reader(news.rewardPost, { new: uuid, price: 5, user: 0 })).body.data
  const reward = await reader(payment.placeOrder, { commodity: ware, pay_type: 'wechat', price: 5 } as never)
  markPaid(findSale(reward.body.data.system_order)!)
  expect(wordsOf(messages[0]!.content)).toBe('有人 赞赏《离婚后怎么分房？》')
  expect([
    (await agent(news.newsLikeList, { uuid, page: 1 })).body.data[0]!.user.nickname,
    (await agent(news.userAppreciate, { uuid, limit: 8 })).body.data.data[0]!.nickname,
  ]).toEqual(['匿名用户', '匿名用户'])
  await agent(lookup.userBlockNews, { block_uid: people[0]!.id })
  expect(await heard()).toEqual(unnamed)
  await agent(mine.blackUserCancel, { id: people[0]!.id })
  // Blocking the anonymous asker also hides the asker's anonymous comments.
  await agent(news.userBlock, { new: question })
  expect(await heard()).toEqual([undefined, undefined])
  const [entry] = (await agent(mine.blackUserList, { page: 1 })).body.data
  await agent(mine.blackUserCancel, { id: entry!.id })
  await reader(news.delectNews, { type: question })
  expect(await heard()).toEqual(unnamed)
  await agent(news.delectNews, { type: uuid })
  expect(told()).toBeUndefined()
})

it('hides a blocked author until the block is lifted', async () => {
  const [{ user }] = (await feed(agent)) as [FeedItem]
  const authors = async () => (await feed(agent)).map((entry) => entry.user?.id)
  await agent(lookup.userBlockNews, { block_uid: user!.id })
  expect(await authors()).not.toContain(user!.id)
  const [entry] = (await agent(mine.blackUserList, { page: 1 })).body.data
  await agent(mine.blackUserCancel, { id: entry!.id })
  expect(await authors()).toContain(user!.id)

  // If a reader blocks the asker of a question, its answers stay readable, but come without the question's record.
  const question = items.find((item) => item.news_type === 3 && !item.anonymous && answersTo(item).length)!
  const [{ uuid }] = answersTo(question) as [Item]
  const hasHead = async () => 'questions' in (await agent(news.particulars, { new: uuid })).body
  expect(await hasHead()).toBe(true)
  await agent(lookup.userBlockNews, { block_uid: question.by })
  expect(await hasHead()).toBe(false)
  await agent(mine.blackUserCancel, { id: question.by })
})

it('publishes items, refuses flagged words, and lets only the author edit', async () => {
  const draft = { title: '新家的第一盏灯', contnet: '<p>今晚亮了。</p>', news_type: 0, is_release: 1 as const }
  const { uuid } = (await reader(news.homeCreate, { ...draft, topic: ['新家'], at_users: [people[1]!.id] })).body
  expect((await feed(guest))[0]).toMatchObject({ uuid, title: draft.title })
  expect((await agent(news.homeCompile, { ...draft, new: uuid })).status).toBe(403)
  const mentions = (await agent(mentioned, { type: 'call_me', page: 1 })).body.data
  expect(mentions[0]).toMatchObject({ data: { title: '提到' }, read_at: null })

  const flagged = (await reader(news.homeCreate, { ...draft, contnet: '<p>保证升值</p>' })).body
  expect(flagged.errorMsg).toEqual([{ content: '保证升值', reason: '虚假宣传' }])
  expect((await guest(news.particulars, { new: flagged.uuid })).status).toBe(404)

  const comment = { new: uuid, type: 'comment' as const, message: '真暖和' }
  await agent(news.writeComment, comment)
  const [first] = (await guest(news.homeComment, { new: uuid })).body.data
  expect(first).toMatchObject({ comment_content: '真暖和', comment_user: { comment_user_id: people[1]!.id } })
  expect((await as(3)(news.delectComment, { comment: first!.id })).status).toBe(403)
})

it('finds an edited item only by its new words', async () => {
  const draft = { title: '旧沙发翻新', contnet: '<p>换了布面。</p>', news_type: 0, is_release: 1 as const }
  const { uuid } = (await reader(news.homeCreate, draft)).body
  const found = async (search: string) =>
    (await guest(news.searchRecommend, { search, page: 1 })).body.data.some((item) => item.uuid === uuid)
  expect(await found(draft.title)).toBe(true)
  await reader(news.homeCompile, { ...draft, title: '藤椅修补', new: uuid })
  expect([await found(draft.title), await found('藤椅修补')]).toEqual([false, true])
})

it('shows each figure of an item in its own place, with the marks of the current reader', async () => {
  const earlier = { like: 3, collect: 5, share: 7 }
  const beside = newItem({ news_type: 0, by: people[2]!.id, title: '旁边', body: '<p>正文</p>', heat: 11, earlier })
  const item = newItem({ news_type: 0, by: people[2]!.id, title: '数一数', body: '<p>正文</p>', heat: 11, earlier })
  items.unshift(item, beside)
  const about = { new: item.uuid }
  await reader(news.homeCollectActive, { ...about, type: 'collect' })
  await agent(news.homeShare, { ...about, type: 'share' })
  await agent(news.writeComment, { ...about, type: 'comment', message: '数完了' })
  await guest(news.actionHots, { uid: 0, news_id: item.id, action: heat.follow })
  const { reads } = item
  await guest(news.actionRead, { news_id: item.id })
  expect(item.reads).toBe(reads + 1)

  const counts = { like_number: 3, collection_number: 6, share_number: 8, comment_number: 1, hots: 16 }
  const untouched = { like_number: 3, collection_number: 5, share_number: 7, comment_number: 0, hots: 11 }
  for (const [call, is_follow, is_share] of [
    [reader, 1, 0],
    [agent, 0, 1],
  ] as const) {
    const shown = { ...counts, is_like: 0, is_follow, is_share }
    expect((await feed(call)).slice(0, 2)).toMatchObject([shown, untouched])
    // The same item as the other lists and its own page send it.
    expect(toFeedItem(await detail(call, item))).toMatchObject(shown)
  }
  await reader(news.homeLike, { ...about, type: 'like' })
  const latest = async (list: typeof news.newsLikeList) =>
    (await guest(list, { uuid: item.uuid, page: 1 })).body.data[0]!.user.id
  expect([await latest(news.newsLikeList), await latest(news.newsShareList)]).toEqual([people[0]!.id, people[1]!.id])

  const collected = async () => (await reader(news.browseFavoritesList.collect, { page: 1 })).body.data[0]!.uuid
  expect(await collected()).toBe(item.uuid)
  await reader(news.homeCollectActive, { ...about, type: 'uncollect' })
  expect(await collected()).not.toBe(item.uuid)
  expect(await detail(reader, item)).toMatchObject({ is_flow: 0, collection_number: 5 })
})

it('counts one vote for each reader, also after a change, until the poll ends', async () => {
  const other = newItem({ news_type: 5, by: people[2]!.id, poll: newPoll('几楼好？', ['低', '中', '高'], 60_000) })
  const item = newItem({ news_type: 5, by: people[2]!.id, poll: newPoll('几楼好？', ['低', '中', '高'], 60_000) })
  items.unshift(item, other)
  const vote = (call: Call, option_id: number) => call(news.newVote, { vote_id: item.poll!.id, option_id })
  const counts = async (of: Item) => (await detail(guest, of)).vote_info!.option.map(({ count }) => count)
  await vote(agent, 2)
  expect((await vote(reader, 2)).body.data).toMatchObject({ is_vote: 2, option: [{}, {}, { title: '高', count: 2 }] })
  await vote(reader, 1)
  expect([await counts(item), await counts(other)]).toEqual([
    [0, 1, 1],
    [0, 0, 0],
  ])
  expect([(await detail(reader, item)).vote_info!.is_vote, (await detail(guest, item)).vote_info!.is_vote]).toEqual([
    1, -1,
  ])
  expect([(await vote(reader, 3)).status, (await vote(guest, 0)).status]).toEqual([422, 401])
  item.poll!.lasts = -1
  expect((await vote(reader, 0)).status).toBe(422)
  expect(await counts(item)).toEqual([0, 1, 1])
})

const kindsOf = (rows: (FeedItem | NewsItem)[]) => [...new Set(rows.map(({ news_type }) => news_type))].toSorted()
const read = {
  视频: async (page: number) => (await guest(news.homeVideoList, { page })).body.data.data.recommend,
  热点: async (page: number) => (await guest(news.homeHotsList, { page })).body.data.data,
  深度: async (page: number) => (await guest(news.homesDepthList, { page })).body.data.data,
  讨论: async (page: number) => (await guest(news.problemQA, { type: 'qa', page })).body.data,
}
it.each([
  ['视频', [1]],
  ['热点', [2, 5]],
  ['深度', [0, 5]],
  ['讨论', [3]],
] as const)(
  'fills %s with items of its kinds only, the latest first, and goes on with the next page',
  async (name, kinds) => {
    const pages = [await read[name](1), await read[name](2)]
    expect(kindsOf(pages.flat())).toEqual(kinds)
    const times = pages.flat().map(({ uuid }) => itemOf(uuid)!.at)
    expect(times).toEqual(times.toSorted((a, b) => b - a))
    expect(new Set(pages.flat().map(({ uuid }) => uuid)).size).toBe(20)
  },
)

it('mixes questions and answers with homes and projects, and hides only what the reader has closed', async () => {
  const admin = as(3)
  const talks = async (call: Call) => (await call(news.homeQuestionList, { page: 1 })).body.data.data
  const before = await talks(admin)
  const home = before.find(({ handHouse }) => handHouse)!
  const [, second] = before as [FeedItem, FeedItem]
  expect([3, 4]).toEqual(expect.arrayContaining(kindsOf(before.filter(({ uuid }) => uuid))))
  expect(before.filter(({ project }) => project)).not.toEqual([])
  await admin(lookup.infoUninterested, { news_type: 3, news_id: home.handHouse!.uuid })
  await admin(lookup.infoReport, { news_type: 1, news_id: second.uuid!, report_desc: '标题夸张' })
  const gone = [home.id, second.id]
  const left = (await talks(admin)).map(({ id }) => id)
  expect(left.slice(0, before.length - 2)).toEqual(before.map(({ id }) => id).filter((id) => !gone.includes(id)))
  expect((await talks(reader)).map(({ id }) => id)).toEqual(before.map(({ id }) => id))
})

it('recommends other articles on the same topic beside an article', async () => {
  const alike = (one: Item) => items.filter(({ news_type, topics }) => !news_type && topics[0] === one.topics[0])
  const article = items.find((one) => !one.news_type && one.topics.length && alike(one).length > 3)!
  const beside = (await guest(news.homeRecommend, { news: article.uuid, take: 3 })).body.map(({ uuid }) =>
    itemOf(uuid)!,
  )
  expect(beside).toHaveLength(3)
  expect(beside).not.toContain(article)
  for (const { news_type, topics } of beside) expect([news_type, topics[0]]).toEqual([0, article.topics[0]])
})

it('puts promoted items of all kinds first', async () => {
  const [item, home, estate] = [items.at(-1)!, rooms.findLast(onShelf)!, estates.findLast(({ fresh }) => fresh)!]
  const post = posts.findLast((one) => isShownOutside(one, undefined))!
  for (const [kind, about] of [
    ['NEWS_PROMOTE', item.uuid],
    ['HOUSE_TRAFFIC_PAY', home.id],
    ['HOUSE_TRAFFIC_PAY', estate.uuid],
    ['QW_TRAFFIC_PAY', post.id],
  ] as const) {
    const ware = wares.find((one) => one.kind === kind)!
    markPaid(
      placeSale({ ware, by: people[1]!.id, about: String(about), agency: 0, total: 1, price: 1, channel: 'wechat' }),
    )
  }
  const leading = (await feed(guest)).slice(0, 4)
  expect(leading.map(({ id }) => id)).toEqual([item, home, estate, post].map(({ id }) => id))
  expect(leading[0]).toMatchObject({ promotes: 1 })
  // A home that is off the shelf leaves the feed.
  rowOf(home).status = listingStatus.offShelf
  expect((await feed(guest)).slice(0, 3).map(({ id }) => id)).toEqual([item, estate, post].map(({ id }) => id))
})

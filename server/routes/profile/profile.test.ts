/*
 * Calls the server's API as a guest and as several sample users, and compares what each of them is
 * shown on homepages, in histories, downloads, comments and the creator centre. Many tests check
 * one answer against another, such as a count against the length of its list, so they don't depend
 * on the size of the sample data. Where a case needs special data, the test changes the server's
 * stores directly. All tests share these stores, so what one leaves behind is there for the next:
 * several undo their changes, and some rely on the state that an earlier one left.
 */
import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import * as broker from '../../../src/api/broker'
import { getServerData } from '../../../src/api/dataAssistant'
import * as download from '../../../src/api/download'
import * as lookup from '../../../src/api/lookup'
import * as mine from '../../../src/api/mine'
import * as news from '../../../src/api/news'
import { findHouseList } from '../../../src/api/room'
import * as user from '../../../src/api/user'
import { workStatus } from '../../../src/model/creator'
import type { NewsItem } from '../../../src/model/news'
import { as } from '../../as'
import { agencies, memberOf, members, setOpen } from '../../data/agencies'
import { posts } from '../../data/circlePosts'
import { addComment, commentsOn } from '../../data/comments'
import { isPublished, items, newItem, purchases, rewards, type Item } from '../../data/news'
import { people, type User } from '../../data/people'
import { follows } from '../../data/relations'
import { DAY } from '../../data/seed'
import { earnings } from '../../data/wallets'
import { brokerAgency } from '../../samples/cast'

/**
 * `as(n)` calls as the user at place n - 1 in `people`, and `as(0)` as a guest. So `reader` is
 * `people[0]`, `agent` is `people[1]` and `admin` is `people[2]`.
 */
const [guest, reader, agent, admin] = [as(0), as(1), as(2), as(3)]
const [readerId, agentId, adminId] = people.map(({ id }: User) => id) as [number, number, number]
/**
 * The limit is far above the size of the sample data, so the length of a page is the length of the
 * whole list.
 */
const all = { page: 1, limit: 1000 }

/**
 * Finds a work that others can open without paying. The `!` means that the samples must contain a
 * fitting one; otherwise the test fails where it first uses the result.
 */
const workOf = (by: number, fits: (item: Item) => unknown = () => true) =>
  items.find((item) => item.by === by && isPublished(item) && !item.price && !item.restricted && fits(item))!

it('has counts on a homepage that match its lists and the user’s own tab', async () => {
  const homepages = [
    ...[agentId, adminId].map((id) => ({ id, agency: false, head: guest(news.getPersonalHomeInfo, { uid: id }) })),
    { id: brokerAgency.id, agency: true, head: guest(news.getMechanismHomeInfo, { uuid: brokerAgency.uuid }) },
  ]
  for (const { id, agency, head } of homepages) {
    // The flag for an agency differs between the calls: `user.home` takes 1 for an agency and 0
    // for a person, while the list of links takes 2 and 1.
    const lists = await Promise.all([
      guest(user.home, { id, agency_flag: agency ? 1 : 0 }),
      guest(findHouseList, { ...all, [agency ? 'with_mechanism' : 'with_user']: id }),
      guest(news.getPersonalHomeLinkList, { ...all, id, agency_flag: agency ? 2 : 1 }),
    ])
    // The names must stand in the same order as the three calls above, since the lengths are
    // assigned by position.
    const [circle_count, house_count, news_count] = lists.map(({ body }) => body.data.length)
    expect((await head).body.data).toMatchObject({ circle_count, house_count, news_count })
  }
  // The same figure has two names: `friends_count` in the user's own tab is `fabulous` on the
  // homepage.
  const { follow_count, fans_count, friends_count } = (await agent(user.getAppUserInfo)).body.data
  const { data } = (await guest(news.getPersonalHomeInfo, { uid: agentId })).body
  expect(data).toMatchObject({ follow_count, fans_count, fabulous: friends_count })
  const { nickname, introduction, school, profession } = people[1]!
  expect(data).toMatchObject({ nickname, introduction, school, profession })
})

it('lists on each tab of a homepage only the works that the tab counts', async () => {
  // Each row holds the tab's `news_type`, the name of its count on the homepage, and the kinds of
  // work that the tab may show.
  for (const [news_type, count, ...kinds] of [
    [0, 'news_article_count', 0],
    [1, 'news_vedio', 1],
    [2, 'news_microArticle', 2, 5],
    [3, 'news_discussion', 3, 4],
  ] as const) {
    const person = (await guest(news.getPersonalHomeNewsList, { ...all, uid: adminId, news_type })).body.data.data
    const agency = (await guest(news.getMechanismHomeNewsList, { ...all, uuid: brokerAgency.uuid, news_type })).body
      .data
    const shown = [...person, ...agency].map((work) => work.news_type)
    expect(shown.filter((kind) => !kinds.some((one) => one === kind))).toEqual([])
    // The last kind of each row must really appear. For the tabs 2 and 3 this proves that the
    // second kinds, 5 and 4, are included and not just allowed.
    expect(shown).toContain(kinds.at(-1))
    const heads = [
      (await guest(news.getPersonalHomeInfo, { uid: adminId })).body.data,
      (await guest(news.getMechanismHomeInfo, { uuid: brokerAgency.uuid })).body.data,
    ]
    // Compares the count for the person and for the agency with the lengths of their lists, in the
    // same order as `heads`.
    expect(heads.map((head) => head[count])).toEqual([person.length, agency.length])
  }
})

it('shows in both lists who follows whom, and lets nobody follow across a block', async () => {
  const [one, other] = [as(1), as(2)]
  // Asks for one relation from both ends: the reader's row for the agent among the follows, and
  // the agent's row for the reader among the fans. `undefined` means that the person isn't listed,
  // 0 that the follow is one-sided, 1 that it is mutual.
  const relation = async () => {
    const { list } = (await one(lookup.getMyfollowList, all)).body
    const fans = (await other(lookup.getMyfansList, all)).body.data
    return [
      list.find((row) => row.user_id === agentId)?.is_correlation,
      fans.find((row) => row.user_modle.id === readerId)?.is_correlation,
    ]
  }
  // The samples must not contain a follow from the reader to the agent, or the steps below would
  // start from another state.
  expect(await relation()).toEqual([undefined, undefined])
  await one(news.userAttention, { follow_id: agentId })
  expect(await relation()).toEqual([0, 0])
  await other(news.userAttention, { follow_id: readerId })
  expect(await relation()).toEqual([1, 1])
  await other(lookup.userBlockNews, { block_uid: readerId })
  // A single block by the agent empties both lists, although the reader did nothing.
  expect(await relation()).toEqual([undefined, undefined])
  // Both directions are refused, each for its own reason: the reader was blocked, and the agent
  // has to lift their own block first.
  for (const [who, follow_id] of [
    [one, agentId],
    [other, readerId],
  ] as const)
    expect((await who(news.userAttention, { follow_id })).status).toBe(403)
  // Lifts the block, because later tests let the reader open and comment on the agent's items.
  await other(mine.blackUserCancel, { id: readerId })
})

it('finds people to mention by a part of their name, and offers the last one first', async () => {
  const { id, nickname } = people[8]!
  const found = async (keyword: string) =>
    (await reader(lookup.getMySearch, { keyword })).body.list.map((one) => one.nickname)
  // Without its first character the name can be found only by a search that accepts a part of it.
  expect(await found(nickname.slice(1))).toContain(nickname)
  expect(await found('没有这个人')).toEqual([])
  await reader(lookup.saveat, { user_id: id })
  expect((await reader(lookup.getContacts)).body.list[0]!.nickname).toBe(nickname)
})

it('lists on an agency’s homepage only items that were signed and published for it', async () => {
  // The same user as `agent`, but acting for the agency named by the second argument.
  const forAgency = as(2, brokerAgency.PPMC)
  const write = async (call: typeof agent, values = {}) =>
    (await call(news.homeCreate, { news_type: 3, title: '几楼最好', is_release: 1, ...values } as never)).body.uuid
  // Three questions by one author: signed without the agency, signed for it, and anonymous for it.
  // Only the second belongs on the agency's homepage.
  const written = [await write(agent), await write(forAgency), await write(forAgency, { anonymous: 1 })]
  // An edit made while acting for the agency must not move a work there that was written without
  // it. So the first question is still expected to be absent below.
  await forAgency(news.homeCompile, { new: written[0], title: '几楼最安静' } as never)
  // Searches the whole answer as text, so a uuid is found in whatever field it appears. The result
  // has one value for each of the three questions.
  const listed = (answer: unknown) => written.map((uuid) => JSON.stringify(answer).includes(uuid))
  const first = { news_type: -1, page: 1 }
  // The author is asked too: even they must not see their anonymous question on the agency's page.
  for (const call of [guest, agent])
    expect(listed(await call(news.getMechanismHomeNewsList, { ...first, uuid: brokerAgency.uuid }))).toEqual([
      false,
      true,
      false,
    ])
  // The person's own homepage lists both signed questions, whether or not they were written for
  // the agency.
  expect(listed(await guest(news.getPersonalHomeNewsList, { ...first, uid: agentId }))).toEqual([true, true, false])

  // An item that its author edits after leaving the agency is no longer in the agency's name.
  const [place] = members.splice(members.indexOf(memberOf({ id: agentId }, brokerAgency.id)!), 1)
  // The second question is edited and the first gets a price, both while the author is no member.
  await agent(news.homeCompile, { new: written[1], title: '别信这家机构' } as never)
  await agent(news.createrPay, { news_lists_id: written[0]!, charge_price: 200 } as never)
  // The author rejoins before the check. If the question is still missing then, the edit has
  // removed it from the agency, and not the lack of a membership.
  members.push(place!)
  expect(listed(await guest(news.getMechanismHomeNewsList, { ...first, uuid: brokerAgency.uuid }))).not.toContain(true)
})

it('names the agency for which an article was written, also for a member of two agencies', async () => {
  // The same user writes for one agency and then for the other. If the server just took the user's
  // first agency, one of the two rounds would fail.
  for (const brand of [brokerAgency.PPMC, '澜湾地产']) {
    const values = { news_type: 2, title: '', contnet: '本周新上', is_release: 1 } as never
    const { uuid } = (await as(3, brand)(news.homeCreate, values)).body
    expect((await guest(news.particulars, { new: uuid })).body).toMatchObject({
      writer: { mechanism: { PPMC: brand } },
      institution: { brandName: brand },
    })
    // While that agency is under review, the item shows no agency at all.
    const agency = agencies.find(({ PPMC }) => PPMC === brand)!
    setOpen(agency, false)
    expect((await guest(news.particulars, { new: uuid })).body).toMatchObject({ institution: null })
    // Reopens the agency, which the later tests share.
    setOpen(agency, true)
  }
})

it('dates the user’s own comments by the time of writing', async () => {
  // The item has to be more than two days old. With a new one, `刚刚` could as well be the time of
  // the item, and the test would prove nothing.
  const item = workOf(agentId, ({ at }) => at < dayjs().subtract(2, 'day').valueOf())
  await reader(news.writeComment, { new: item.uuid, type: 'comment', message: '现在才看到' })
  const [row] = (await reader(news.browseFavoritesList.of_comment, { page: 1 })).body.data
  expect(row).toMatchObject({ comment_content: '现在才看到', news: { created_at: '刚刚' } })
})

it('shows a certificate only to its owner', async () => {
  // Collects both answers that describe the agent, the homepage and the broker's card, in one
  // text.
  const seenBy = async (call: typeof guest) =>
    JSON.stringify([
      await call(news.getPersonalHomeInfo, { uid: agentId }),
      await call(broker.getUserInfo, { params: { id: agentId } }),
    ])
  for (const call of [guest, reader]) expect(await seenBy(call)).not.toMatch(/RZZL|ZLBH|ZLQX/)
  // One match for each of the two answers. This also shows that the fields exist, so that their
  // absence for the others means something.
  expect((await seenBy(agent)).match(/ZLBH/g)).toHaveLength(2)
})

it('leaves items for followers out of the showroom and of own comments, where a comment can still be deleted', async () => {
  // Only an item with a link can stand in the showroom.
  const item = workOf(agentId, ({ outer_chain }) => outer_chain)
  await reader(news.writeComment, { new: item.uuid, type: 'comment', message: '记下了' })
  const ownComments = async () => (await reader(news.browseFavoritesList.of_comment, { page: 1 })).body.data
  // A function, because both lists have to be fetched again after the item has changed.
  const lists = async () => [
    JSON.stringify(await reader(news.getPersonalHomeLinkList, { ...all, id: agentId, agency_flag: 1 })),
    JSON.stringify(await ownComments()),
  ]
  for (const list of await lists()) expect(list).toContain(item.title)
  // From here on only followers may read the item. The reader must not follow the agent, which
  // holds after the block in the earlier test.
  item.view_scope = 3
  for (const list of await lists()) expect(list).not.toContain(item.title)
  const [own] = await ownComments()
  // The comment keeps its row and its text, but the item's title is replaced. The row is what
  // gives the reader the comment's id for deleting it.
  expect(own).toMatchObject({ comment_content: '记下了', news: { title: '仅粉丝可见' } })
  await reader(news.delectComment, { comment: own!.id })
  expect(commentsOn(item).map(({ id }) => id)).not.toContain(own!.id)
  // Opens the item to all again, since it belongs to the shared samples.
  item.view_scope = 1
})

const history = async () => (await reader(news.browseFavoritesList.of_view, { page: 1 })).body.data

it('keeps what was not chosen in the history and among the collected items', async () => {
  const read = items.filter((item) => item.by === adminId && item.news_type === 0 && isPublished(item)).slice(0, 3)
  const [first, second, third] = read.map(({ uuid }) => uuid) as [string, string, string]
  const collected = async (who = reader) =>
    (await who(news.browseFavoritesList.collect, all)).body.data.map(({ uuid }) => uuid)
  // Earlier collections are remembered, so the test doesn't need the reader to start with none.
  const older = await collected()
  // Opened and collected in the order first, second, third. The lists show the latest first and
  // are therefore expected in reverse.
  for (const uuid of [first, second, third]) {
    await reader(news.particulars, { new: uuid })
    await reader(news.homeCollectActive, { new: uuid, type: 'collect' })
    // The agent collects the same items, to show that the reader's deletion leaves other users'
    // collections alone.
    await agent(news.homeCollectActive, { new: uuid, type: 'collect' })
  }
  await reader(news.newsCollectDelete, { ids: [second] })
  expect(await collected()).toEqual([third, first, ...older])
  expect(await collected(agent)).toEqual(expect.arrayContaining([first, second, third]))
  const viewed = await history()
  expect(viewed.slice(0, 3).map((entry) => entry.news.uuid)).toEqual([third, second, first])
  // `viewed[1]` is the entry of the second item. The id is that of the visit, not of the item.
  await reader(news.newsHistoryDelete, { ids: [viewed[1]!.id] })
  expect((await history()).slice(0, 2).map((entry) => entry.news.uuid)).toEqual([third, first])
})

it('lists bought and rewarded items as paid, to the payer only', async () => {
  const [bought, rewarded] = items.filter((item) => item.by === adminId && isPublished(item)) as [Item, Item]
  const paid = async (who: typeof guest) =>
    (await who(news.browseFavoritesList.pay, all)).body.data.map(({ uuid }) => uuid)
  // Sets the marks directly instead of going through a payment, so this tests the list and not the
  // order.
  purchases.set(people[0], bought.id, true)
  rewards.set(people[0], rewarded.id, true)
  expect(await paid(reader)).toEqual(expect.arrayContaining([bought.uuid, rewarded.uuid]))
  for (const { uuid } of [bought, rewarded]) expect(await paid(agent)).not.toContain(uuid)
})

it('removes a history entry that was opened again after the list had loaded', async () => {
  const video = items.find((item) => item.news_type === 1 && isPublished(item))!
  await reader(news.particulars3, { newsId: video.id })
  const [entry] = await history()
  expect(entry!.news.uuid).toBe(video.uuid)
  // The second visit comes after `entry` was fetched. Its id must still lead to the item's entry,
  // and no trace of the new visit may be left.
  await reader(news.particulars3, { newsId: video.id })
  await reader(news.newsHistoryDelete, { ids: [entry!.id] })
  expect(JSON.stringify(await history())).not.toContain(video.uuid)
})

it('lists a question and its answers once in the history, and removes them together', async () => {
  // The sample must be a published answer whose question is also among the items.
  const answered = items.find((item) => item.question && isPublished(item))!
  const question = items.find(({ id }) => id === answered.question)!
  const listed = async () => (await history()).map((entry) => entry.news.uuid)
  // The question is opened first and the answer last, so the answer is the later visit and has to
  // stand for both in the list.
  for (const { uuid } of [question, answered]) await reader(news.particulars, { new: uuid })
  const [entry] = await history()
  expect(entry!.news.uuid).toBe(answered.uuid)
  expect(await listed()).not.toContain(question.uuid)
  await reader(news.newsHistoryDelete, { ids: [entry!.id] })
  // The question wasn't in the list, yet its visit has to go as well. Otherwise it would now
  // appear in the answer's place.
  for (const { uuid } of [question, answered]) expect(await listed()).not.toContain(uuid)
})

it('shows refusals, reports and figures of works only to their author', async () => {
  // The `uid` is the reader's in all calls, so only the caller differs.
  const listed = async (call: typeof guest, status: number) =>
    (await call(news.createCenter, { params: { ...all, uid: readerId, news_type: -1, status } })).body.data.data
  const [refused] = await listed(reader, workStatus.refused)
  expect(await listed(reader, workStatus.reported)).toHaveLength(1)
  // A stranger who asks for refused or reported works gets the published ones instead, not an
  // error.
  for (const status of [workStatus.refused, workStatus.reported])
    expect(await listed(agent, status)).toEqual(await listed(agent, workStatus.published))

  const edit = { new: refused!.uuid, title: '', contnet: '批下来再来对照。', news_type: 2, is_release: 1 } as const
  // Publishing the work again after an edit takes it out of the refused ones.
  await reader(news.homeCompile, edit)
  expect(await listed(reader, workStatus.refused)).toEqual([])

  const figures = (call: typeof guest) => call(news.detailedNewData, { news: refused!.id })
  expect((await figures(reader)).body.data.data).toMatchObject({ pv_number: 0, add_fans_number: '待更新' })
  // A logged-in stranger gets 403, a guest 401.
  expect([(await figures(agent)).status, (await figures(guest)).status]).toEqual([403, 401])
})

it('applies the comment settings before and after a reader types', async () => {
  const { uuid } = workOf(adminId, ({ news_type }) => news_type === 0)
  const say = async (message: string) =>
    (await reader(news.writeComment, { new: uuid, type: 'comment', message })).status
  const seenBy = async (call: typeof guest) => JSON.stringify(await call(news.homeComment, { new: uuid }))
  // Written before the word is blocked, to show below that the setting also acts on existing
  // comments.
  await say('垃圾分类做得不错')

  // The list ends in a comma and a space. If the empty rest counted as a word, every message would
  // contain it, and `写得好` would be refused below.
  await admin(user.updateUser, { open_black_word: true, black_word: '垃圾, ' })
  // Eleven words are too many. The refused call must also leave the earlier list in force, as the
  // next line shows.
  expect((await admin(user.updateUser, { black_word: [...'甲乙丙丁戊己庚辛壬癸子'].join('，') })).status).toBe(422)
  expect([await say('写得好'), await say('真垃圾')]).toEqual([200, 422])
  // The older comment is now hidden from others, but its writer still sees it and gets no sign of
  // the filter.
  expect(await seenBy(guest)).not.toContain('垃圾分类')
  expect(await seenBy(reader)).toContain('垃圾分类')
  // Turning the filter off brings the comment back, so it was hidden and not deleted. From here on
  // only followers may comment.
  await admin(user.updateUser, { open_black_word: false, comment_user: 1 })
  expect(await seenBy(guest)).toContain('垃圾分类')

  const field = async () => ((await reader(news.particulars, { new: uuid })).body as NewsItem).comment_user
  // The reader must follow the admin at this point. The field tells the app whether this reader
  // may type: 1 before the reader stops following, 0 after.
  expect(await field()).toBe(1)
  await reader(news.cancelFollow, { follow_id: adminId })
  expect([await field(), await say('写得好')]).toEqual([0, 403])
})

it('lets only those comment whom the author follows, if the author wants that', async () => {
  const { uuid } = workOf(adminId, ({ news_type }) => news_type === 0)
  await admin(user.updateUser, { comment_user: 2 })
  const say = async (followed: boolean) => {
    // `people[2]` is the admin, so this sets whether the author follows the reader.
    follows.set(people[2]!, readerId, followed)
    return (await reader(news.writeComment, { new: uuid, type: 'comment', message: '写得好' })).status
  }
  // The reader follows the author in both cases. The first is refused all the same, so only the
  // author's own follow counts.
  follows.set(people[0]!, adminId, true)
  expect([await say(false), await say(true)]).toEqual([403, 200])
  // Lets everyone comment on the admin's works again.
  await admin(user.updateUser, { comment_user: 0 })
})

/** Calls as a user without works, and this user's id. */
function newcomer(at: number) {
  // The filter runs at the time of the call, so a user who has been given a work by then is no
  // longer counted. `at` chooses among those who are left.
  const { id } = people.filter((one) => !items.some(({ by }) => by === one.id))[at]!
  // `as` counts from 1, with 0 for a guest, hence the + 1.
  return [as(people.findIndex((one) => one.id === id) + 1), id] as const
}

it('counts for each kind of work only that kind, and adds up all in the creator centre', async () => {
  const [author, by] = newcomer(0)
  const before = (back: number) => dayjs().subtract(back, 'day').format('YYYY-MM-DD HH:mm:ss')
  // A range of one day, yesterday, so the chart has a single row.
  const days = { s_date: before(1), e_date: before(1) }
  // Seven people follow the author: the first two nine days ago, the other five yesterday. This
  // gives the 5 in `ZRZFSS` and `rose` below. Each follow is removed first, so that it is set anew
  // with the given date.
  people.slice(0, 7).forEach((fan, place) => {
    follows.set(fan, by, false)
    follows.set(fan, by, true, before(place < 2 ? 9 : 1))
  })
  // Two incomes in fen: 100 from yesterday and 900 from nine days ago. The centre shows yuan, so
  // the sum is 1000 / 100 = 10, and yesterday's share is 1.
  earnings.unshift(...[1, 9].map((back) => ({ ...earnings[0]!, by, price: back * 100, created_at: before(back) })))
  // Pairs a `news_type` with the number that `getServerData.opus` uses for the same kind. The two
  // differ: type 2 is 0 there, type 0 is 1 and type 1 is 2.
  for (const [news_type, value] of [
    [2, 0],
    [0, 1],
    [1, 2],
    [3, 3],
  ] as const) {
    // The work is three days old and has many reads, so that yesterday has some of them too.
    const work = newItem({ news_type, by, title: '一件作品', at: Date.now() - 3 * DAY, reads: 90_000 })
    items.unshift(work)
    const counted = async (kind: 0 | 1 | 2 | 3) => [
      (await author(news.worksCenterData, { params: { news_type: kind } })).body.data.preview > 0,
      (await author(news.worksCenterChartsData, { params: { news_type: kind, ...days } })).body.data[0]!.preview > 0,
    ]
    for (const kind of [0, 1, 2, 3] as const) {
      // Both the figures and the chart must be above zero for the work's own kind and zero for the
      // three others.
      expect(await counted(kind)).toEqual([kind === news_type, kind === news_type])
      expect(Number((await author(getServerData.opus, kind)).body.data.ZRYDL) > 0).toBe(kind === value)
    }
    const { data } = (await author(mine.creationCenter)).body
    expect(data).toMatchObject({ ZYDL: 90_000, ZFS: follows.to(by).length, ZRZFSS: 5, ZSY: 10, ZRSY: 1 })
    expect(data.ZRYDL).toBe((await author(news.worksCenterData)).body.data.preview)
    // Removes the work, so that the next round again starts with an author who has one kind only.
    // It also leaves this user without works for the next call of `newcomer`.
    items.splice(items.indexOf(work), 1)
  }
  expect((await author(news.incomeCenterData)).body.data).toMatchObject({ sum: 10, yesterday: 1 })
  const { sex, age, region } = (await author(news.fansCenterFeature)).body.data
  const fans = people.filter((one) => follows.has(one, by))
  expect(sex.find(({ title }) => title === '女')!.sum).toBe(fans.filter((one) => one.sex === 2).length)
  const nineties = fans.filter(({ birthday }) => birthday?.startsWith('199')).length
  expect(age.find(({ title }) => title === '90后')!.sum).toBe(nineties)
  // The regions add up to the number of fans, so nobody is missing or counted twice, whatever
  // their region.
  expect(region.reduce((all, { sum }) => all + sum, 0)).toBe(fans.length)
  const figures = (await author(news.fansCenterData)).body.data
  expect(figures).toMatchObject({ rose: 5, lose: 0, rose_lose: 5, sum: fans.length })
  // The same four figures under other names, from the other API.
  expect((await author(getServerData.fans)).body.data).toMatchObject({
    ZRJZFS: figures.rose_lose,
    ZRZFSS: figures.sum,
    ZRHYFSS: figures.active,
    ZRHYFSZB: figures.active_sum,
  })
})

it('shows each figure of a work in its place', async () => {
  const [author, by] = newcomer(1)
  // Likes, collections, shares, reads, buyers and comments all have different numbers, so a figure
  // in the wrong field makes the test fail.
  const work = newItem({
    news_type: 0,
    by,
    title: '一件作品',
    at: Date.now() - 3 * DAY,
    reads: 90,
    price: 5,
    earlier: { like: 3, collect: 5, share: 7 },
  })
  items.unshift(work)
  for (const text of ['一', '二']) addComment({ on: work.id, by: readerId, text })
  // The places 3 to 8, so six buyers.
  for (const buyer of people.slice(3, 9)) purchases.set(buyer, work.id, true)
  rewards.set(people[0], work.id, true)
  for (const fan of people.slice(0, 3)) follows.set(fan, by, false)
  for (const fan of people.slice(0, 3)) follows.set(fan, by, true)
  // One of the three new followers leaves again. The gain must stay 3 and the loss become 1, since
  // the two are counted apart.
  follows.set(people[0]!, by, false)
  expect((await author(news.detailedNewData, { news: work.id })).body.data.data).toMatchObject({
    pv_number: 90,
    add_fans_number: 3,
    sub_fans_number: 1,
    comment_number: 2,
    like_number: 3,
    collection_number: 5,
    share_number: 7,
    pay_number: 6,
    reward_number: 1,
  })
  const named = async (operation: typeof news.userPayment) =>
    (await guest(operation, { uuid: work.uuid, limit: 'all' })).body.data.data.length
  // The names of buyers and of those who gave a reward are open to a guest, and they are as many
  // as the figures say.
  expect([await named(news.userPayment), await named(news.userAppreciate)]).toEqual([6, 1])
})

it('derives the number of followers for every day from follows and unfollows', async () => {
  const [s_date, e_date] = [90, 0].map((back) => dayjs().subtract(back, 'day').format('YYYY-MM-DD')) as [string, string]
  const days = (await admin(news.fansCenterChartsData, { params: { s_date, e_date } })).body.data
  // 91 rows, because both the first and the last day count: 90 days back, and today.
  expect([days.length, days[0]!.title]).toEqual([91, s_date])
  // `slice(1)` shifts the index by one, so `days[at]` is the day before `day`. The change from one
  // day to the next must equal that day's gains minus its losses.
  days.slice(1).forEach((day, at) => expect(day.sum - days[at]!.sum).toBe(day.rose - day.lose))
  // Today's row must agree with the number of fans that the user's own tab shows.
  expect(days.at(-1)!.sum).toBe((await admin(user.getAppUserInfo)).body.data.fans_count)

  const { like } = (await admin(news.worksCenterData)).body.data
  expect((await admin(getServerData.opus, '')).body.data.ZRDZL).toBe(like)
})

it('links a download to the page that it came from', async () => {
  const post = posts.find(({ images }) => images.length)!
  const question = items.find((item) => item.news_type === 3 && isPublished(item))!
  // The post is found by its own id, by its circle's id together with the file, and by its id in
  // `with_news`. The last row is a news item, here a question, which has a page of another kind.
  const sources = [
    [{ with_circles: post.id }, `/pages/circle/details?id=${post.id}`],
    [{ with_circles: post.club }, `/pages/circle/details?id=${post.id}`],
    [{ with_news: post.id }, `/pages/circle/details?id=${post.id}`],
    [{ with_news: question.id }, `/pages/topic/topic?uuid=${question.uuid}`],
  ] as const
  for (const [source, url] of sources) {
    // The prefix `/oss/` isn't part of the path in the post, so the match depends on comparing the
    // end. `source` is spread over this later and fills one of the empty fields.
    const file = {
      files_type: 1,
      files_url: `/oss/${post.images[0]}`,
      with_news: '',
      with_circles: '',
      with_room: '',
    } as const
    await agent(download.add, { ...file, ...source })
    // The newest record comes first, so row 0 is the one just added.
    expect((await agent(download.list, { page: 1, files_type: 0 })).body.data[0]!.url).toBe(url)
  }
})

it('lists downloads by kind, pinned ones first, and deletes only the chosen one', async () => {
  // A user whose downloads no other test here touches, so the full lists can be compared.
  const owner = as(9)
  // The place gives the kind: `a.jpg` is 1, `b.mp4` is 2 and `c.pdf` is 3.
  const files = ['a.jpg', 'b.mp4', 'c.pdf'].map((files_url, at) => ({
    files_type: (at + 1) as 1 | 2 | 3,
    files_url,
    with_news: '',
    with_circles: '',
    with_room: '',
  }))
  for (const file of files) await owner(download.add, file)
  const listed = async (files_type: 0 | 1 | 2 | 3 = 0) =>
    (await owner(download.list, { page: 1, files_type })).body.data
  const names = async (files_type?: 1 | 2 | 3) => (await listed(files_type)).map(({ files_url }) => files_url)
  expect([await names(1), await names(2), await names(3)]).toEqual([['a.jpg'], ['b.mp4'], ['c.pdf']])
  const first = (await listed()).find(({ files_url }) => files_url === 'a.jpg')!
  await owner(download.topUp, { id: first.id })
  // The oldest file moves to the top, and the others stay with the newest first.
  expect(await names()).toEqual(['a.jpg', 'c.pdf', 'b.mp4'])
  await owner(download.topDown, { id: first.id })
  // Without the pin the file returns to its old place, so pinning doesn't lose the original order.
  expect(await names()).toEqual(['c.pdf', 'b.mp4', 'a.jpg'])
  const { id } = (await listed(2))[0]!
  // Another user's record can't be deleted, and the answer is the same as for one that doesn't
  // exist.
  expect((await reader(download.del, { id })).status).toBe(404)
  await owner(download.del, { id })
  expect(await names()).toEqual(['c.pdf', 'a.jpg'])
})

it('refuses the download of unpaid content and of videos that aren’t for download', async () => {
  const save = async (values: Partial<Item>) => {
    // The author is the agent and the download is the reader's, as an author might not have to pay
    // for their own work. `values` comes last, so that each case changes one thing.
    const item = newItem({ news_type: 1, by: agentId, title: '样板间', is_download: true, ...values })
    items.unshift(item)
    const file = { files_type: 2, files_url: 'a.mp4', with_news: item.id, with_circles: '', with_room: '' } as const
    return (await reader(download.add, file)).status
  }
  // A free video that is open for download passes. The second fails for lack of payment although
  // downloads are allowed, the third because of the author's setting although it is free.
  expect([await save({}), await save({ price: 5 }), await save({ is_download: false })]).toEqual([200, 403, 403])
})

import dayjs from 'dayjs'
import { expect, it } from 'vitest'
import * as broker from '../../../src/api/broker'
import { getServerData } from '../../../src/api/dataAssistant'
import * as download from '../../../src/api/download'
import * as news from '../../../src/api/news'
import { findHouseList } from '../../../src/api/room'
import * as user from '../../../src/api/user'
import { workStatus } from '../../../src/model/creator'
import type { NewsItem } from '../../../src/model/news'
import { as } from '../../as'
import { agencies, memberOf, members, setOpen } from '../../data/agencies'
import { posts } from '../../data/circlePosts'
import { commentsOn } from '../../data/comments'
import { isPublished, items, type Item } from '../../data/news'
import { people, type User } from '../../data/people'
import { brokerAgency } from '../../samples/cast'

const [guest, reader, agent, admin] = [as(0), as(1), as(2), as(3)]
const [readerId, agentId, adminId] = people.map(({ id }: User) => id) as [number, number, number]
const all = { page: 1, limit: 1000 }

const workOf = (by: number, fits: (item: Item) => unknown = () => true) =>
  items.find((item) => item.by === by && isPublished(item) && !item.price && !item.restricted && fits(item))!

it('has counts on a homepage that match its lists and the user’s own tab', async () => {
  const homepages = [
    ...[agentId, adminId].map((id) => ({ id, agency: false, head: guest(news.getPersonalHomeInfo, { uid: id }) })),
    { id: brokerAgency.id, agency: true, head: guest(news.getMechanismHomeInfo, { uuid: brokerAgency.uuid }) },
  ]
  for (const { id, agency, head } of homepages) {
    const lists = await Promise.all([
      guest(user.home, { id, agency_flag: agency ? 1 : 0 }),
      guest(findHouseList, { ...all, [agency ? 'with_mechanism' : 'with_user']: id }),
      guest(news.getPersonalHomeLinkList, { ...all, id, agency_flag: agency ? 2 : 1 }),
    ])
    const [circle_count, house_count, news_count] = lists.map(({ body }) => body.data.length)
    expect((await head).body.data).toMatchObject({ circle_count, house_count, news_count })
  }
  const { follow_count, fans_count, friends_count } = (await agent(user.getAppUserInfo)).body.data
  const { data } = (await guest(news.getPersonalHomeInfo, { uid: agentId })).body
  expect(data).toMatchObject({ follow_count, fans_count, fabulous: friends_count })
})

it('lists on an agency’s homepage only items that were signed and published for it', async () => {
  const forAgency = as(2, brokerAgency.PPMC)
  const write = async (call: typeof agent, values = {}) =>
    (await call(news.homeCreate, { news_type: 3, title: '几楼最好', is_release: 1, ...values } as never)).body.uuid
  const written = [await write(agent), await write(forAgency), await write(forAgency, { anonymous: 1 })]
  await forAgency(news.homeCompile, { new: written[0], title: '几楼最安静' } as never)
  const listed = (answer: unknown) => written.map((uuid) => JSON.stringify(answer).includes(uuid))
  const first = { news_type: -1, page: 1 }
  for (const call of [guest, agent])
    expect(listed(await call(news.getMechanismHomeNewsList, { ...first, uuid: brokerAgency.uuid }))).toEqual([
      false,
      true,
      false,
    ])
  expect(listed(await guest(news.getPersonalHomeNewsList, { ...first, uid: agentId }))).toEqual([true, true, false])

  // An item that its author edits after leaving the agency is no longer in the agency's name.
  const [place] = members.splice(members.indexOf(memberOf({ id: agentId }, brokerAgency.id)!), 1)
  await agent(news.homeCompile, { new: written[1], title: '别信这家机构' } as never)
  await agent(news.createrPay, { news_lists_id: written[0]!, charge_price: 200 } as never)
  members.push(place!)
  expect(listed(await guest(news.getMechanismHomeNewsList, { ...first, uuid: brokerAgency.uuid }))).not.toContain(true)
})

it('names the agency for which an article was written, also for a member of two agencies', async () => {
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
    setOpen(agency, true)
  }
})

it('dates the user’s own comments by the time of writing', async () => {
  const item = workOf(agentId, ({ at }) => at < dayjs().subtract(2, 'day').valueOf())
  await reader(news.writeComment, { new: item.uuid, type: 'comment', message: '现在才看到' })
  const [row] = (await reader(news.browseFavoritesList.of_comment, { page: 1 })).body.data
  expect(row).toMatchObject({ comment_content: '现在才看到', news: { created_at: '刚刚' } })
})

it('shows a certificate only to its owner', async () => {
  const seenBy = async (call: typeof guest) =>
    JSON.stringify([
      await call(news.getPersonalHomeInfo, { uid: agentId }),
      await call(broker.getUserInfo, { params: { id: agentId } }),
    ])
  for (const call of [guest, reader]) expect(await seenBy(call)).not.toMatch(/RZZL|ZLBH|ZLQX/)
  expect((await seenBy(agent)).match(/ZLBH/g)).toHaveLength(2)
})

it('leaves items for followers out of the showroom and of own comments, where a comment can still be deleted', async () => {
  const item = workOf(agentId, ({ outer_chain }) => outer_chain)
  await reader(news.writeComment, { new: item.uuid, type: 'comment', message: '记下了' })
  const ownComments = async () => (await reader(news.browseFavoritesList.of_comment, { page: 1 })).body.data
  const lists = async () => [
    JSON.stringify(await reader(news.getPersonalHomeLinkList, { ...all, id: agentId, agency_flag: 1 })),
    JSON.stringify(await ownComments()),
  ]
  for (const list of await lists()) expect(list).toContain(item.title)
  item.view_scope = 3
  for (const list of await lists()) expect(list).not.toContain(item.title)
  const [own] = await ownComments()
  expect(own).toMatchObject({ comment_content: '记下了', news: { title: '仅粉丝可见' } })
  await reader(news.delectComment, { comment: own!.id })
  expect(commentsOn(item).map(({ id }) => id)).not.toContain(own!.id)
  item.view_scope = 1
})

const history = async () => (await reader(news.browseFavoritesList.of_view, { page: 1 })).body.data

it('removes a history entry that was opened again after the list had loaded', async () => {
  const video = items.find((item) => item.news_type === 1 && isPublished(item))!
  await reader(news.particulars3, { newsId: video.id })
  const [entry] = await history()
  expect(entry!.news.uuid).toBe(video.uuid)
  await reader(news.particulars3, { newsId: video.id })
  await reader(news.newsHistoryDelete, { ids: [entry!.id] })
  expect(JSON.stringify(await history())).not.toContain(video.uuid)
})

it('lists a question and its answers once in the history, and removes them together', async () => {
  const answered = items.find((item) => item.question && isPublished(item))!
  const question = items.find(({ id }) => id === answered.question)!
  const listed = async () => (await history()).map((entry) => entry.news.uuid)
  for (const { uuid } of [question, answered]) await reader(news.particulars, { new: uuid })
  const [entry] = await history()
  expect(entry!.news.uuid).toBe(answered.uuid)
  expect(await listed()).not.toContain(question.uuid)
  await reader(news.newsHistoryDelete, { ids: [entry!.id] })
  for (const { uuid } of [question, answered]) expect(await listed()).not.toContain(uuid)
})

it('shows refusals, reports and figures of works only to their author', async () => {
  const listed = async (call: typeof guest, status: number) =>
    (await call(news.createCenter, { params: { ...all, uid: readerId, news_type: -1, status } })).body.data.data
  const [refused] = await listed(reader, workStatus.refused)
  expect(await listed(reader, workStatus.reported)).toHaveLength(1)
  for (const status of [workStatus.refused, workStatus.reported])
    expect(await listed(agent, status)).toEqual(await listed(agent, workStatus.published))

  const edit = { new: refused!.uuid, title: '', contnet: '批下来再来对照。', news_type: 2, is_release: 1 } as const
  await reader(news.homeCompile, edit)
  expect(await listed(reader, workStatus.refused)).toEqual([])

  const figures = (call: typeof guest) => call(news.detailedNewData, { news: refused!.id })
  expect((await figures(reader)).body.data.data).toMatchObject({ pv_number: 0, add_fans_number: '待更新' })
  expect([(await figures(agent)).status, (await figures(guest)).status]).toEqual([403, 401])
})

it('applies the comment settings before and after a reader types', async () => {
  const { uuid } = workOf(adminId, ({ news_type }) => news_type === 0)
  const say = async (message: string) =>
    (await reader(news.writeComment, { new: uuid, type: 'comment', message })).status
  const seenBy = async (call: typeof guest) => JSON.stringify(await call(news.homeComment, { new: uuid }))
  await say('垃圾分类做得不错')

  await admin(user.updateUser, { open_black_word: true, black_word: '垃圾, ' })
  expect((await admin(user.updateUser, { black_word: [...'甲乙丙丁戊己庚辛壬癸子'].join('，') })).status).toBe(422)
  expect([await say('写得好'), await say('真垃圾')]).toEqual([200, 422])
  expect(await seenBy(guest)).not.toContain('垃圾分类')
  expect(await seenBy(reader)).toContain('垃圾分类')
  await admin(user.updateUser, { open_black_word: false, comment_user: 1 })
  expect(await seenBy(guest)).toContain('垃圾分类')

  const field = async () => ((await reader(news.particulars, { new: uuid })).body as NewsItem).comment_user
  expect(await field()).toBe(1)
  await reader(news.cancelFollow, { follow_id: adminId })
  expect([await field(), await say('写得好')]).toEqual([0, 403])
})

it('derives the number of followers for every day from follows and unfollows', async () => {
  const [s_date, e_date] = [90, 0].map((back) => dayjs().subtract(back, 'day').format('YYYY-MM-DD')) as [string, string]
  const days = (await admin(news.fansCenterChartsData, { params: { s_date, e_date } })).body.data
  expect([days.length, days[0]!.title]).toEqual([91, s_date])
  days.slice(1).forEach((day, at) => expect(day.sum - days[at]!.sum).toBe(day.rose - day.lose))
  expect(days.at(-1)!.sum).toBe((await admin(user.getAppUserInfo)).body.data.fans_count)

  const { like } = (await admin(news.worksCenterData)).body.data
  expect((await admin(getServerData.opus, '')).body.data.ZRDZL).toBe(like)
})

it('links a download to the page that it came from', async () => {
  const post = posts.find(({ images }) => images.length)!
  const question = items.find((item) => item.news_type === 3 && isPublished(item))!
  const sources = [
    [{ with_circles: post.id }, `/pages/circle/details?id=${post.id}`],
    [{ with_circles: post.club }, `/pages/circle/details?id=${post.id}`],
    [{ with_news: post.id }, `/pages/circle/details?id=${post.id}`],
    [{ with_news: question.id }, `/pages/topic/topic?uuid=${question.uuid}`],
  ] as const
  for (const [source, url] of sources) {
    const file = {
      files_type: 1,
      files_url: `/oss/${post.images[0]}`,
      with_news: '',
      with_circles: '',
      with_room: '',
    } as const
    await agent(download.add, { ...file, ...source })
    expect((await agent(download.list, { page: 1, files_type: 0 })).body.data[0]!.url).toBe(url)
  }
})

import sharp from 'sharp'
import { expect, it } from 'vitest'
import * as news from '../../../src/api/news'
import type { Activity } from '../../../src/model/creator'
import type { NewsItem, NewsThread } from '../../../src/model/news'
import { emptyNews, newsToEdit, optionsIn, publishBody } from '../../../src/composables/publish/newsInWriting'
import type { NewsDraft, NewsInWriting } from '../../../src/model/publish'
import { itemOf as itemIn } from '../../../src/utils/answers'
import { watermarkSuffix } from '../../../src/utils/watermark'
import { as } from '../../as'
import { commentsOn } from '../../data/comments'
import { messages } from '../../data/messages'
import { constants } from '../../data/choices'
import { clubs } from '../../data/circles'
import { itemOf, items, newTag, tags, type Tag } from '../../data/news'
import { people } from '../../data/people'
import { onShelf, rooms } from '../../data/rooms'
import { files } from '../../files'

const [guest, reader, agent, unverified] = [as(0), as(1), as(2), as(4)]
const post = (more: Partial<NewsDraft> = {}): NewsDraft => ({
  title: '',
  contnet: '正文',
  news_type: 2,
  is_release: 1,
  ...more,
})
const create = async (more?: Partial<NewsDraft>, by = reader) => (await by(news.homeCreate, post(more))).body.uuid
const edit = (uuid: string, more?: Partial<NewsDraft>) => reader(news.homeCompile, { ...post(more), new: uuid })
const read = async (uuid: string, by = reader) => itemIn<NewsItem>((await by(news.particulars, { new: uuid })).body)!

it.each<[string, typeof reader, Partial<NewsDraft>]>([
  ['an original without a verified name', unverified, { is_original: 1 }],
  ['a price without the right', unverified, { news_type: 0, charge_price: 5 }],
  ['a price on a short video', reader, { news_type: 1, video_time: 60, charge_price: 5 }],
  ['a long video', reader, { news_type: 1, video_time: 601 }],
  ['a shop link that is no web address', reader, { outer_chain: { type: 'jd', url: 'javascript:alert(1)' } }],
  ['an anonymous item for followers', reader, { anonymous: 1, view_scope: 3 }],
  ['a poll with one option', reader, { vote_title: '选哪个', vote: ['甲'] }],
  ['an answer to nothing', reader, { news_type: 4, news: 'gone' }],
  ['nothing', reader, { contnet: '' }],
])('keeps %s as a draft, but does not publish it', async (_, by, more) => {
  expect((await by(news.homeCreate, post(more))).status).toBe(422)
  const uuid = await create({ ...more, is_release: 0 }, by)
  expect((await by(news.homeCompile, { ...post(more), new: uuid })).status).toBe(422)
  expect(itemOf(uuid)!.draft).toBe(true)
})

it('lets only the author change or delete an item', async () => {
  const uuid = await create()
  for (const other of [guest, agent]) {
    await other(news.homeCompile, { ...post({ contnet: '别人的话' }), new: uuid })
    await other(news.delectNews, { type: uuid })
    await other(news.createrPay, { news_lists_id: uuid, charge_price: 5 })
  }
  expect(itemOf(uuid)).toMatchObject({ body: '正文', price: 0 })
})

it('reopens an item with everything that its author has chosen', async () => {
  const tag = newTag('看房手账', people[0]!.id)
  const written: NewsInWriting = {
    ...emptyNews(),
    type: 1,
    title: '从环岛路走到曾厝垵',
    content: '一路海风',
    videoSrc: '1001/news/cover.jpg',
    videoSrcs: '1001/news/walk.mp4',
    videoDuration: 96,
    is_original: 2,
    classification: [constants.interest![2]!, constants.interest![4]!],
    user_tag: { id: tag.id, name: tag.name },
    label: 4,
    view_scope: 3,
    charge_price: 7,
    release_time: '2999-01-02 08:30',
    is_download: true,
    address_name: '曾厝垵',
    address: '思明区环岛南路',
    longitude: '118.12',
    latitude: '24.43',
    topic: ['换房手记'],
    at_users: [{ id: people[2]!.id, nickname: people[2]!.nickname }],
    activity: 'any',
    circle: clubs[3]!.id,
    room: rooms.find(onShelf)!.uuid,
  }
  const uuid = await create(publishBody(written))
  const reopened = newsToEdit(await read(uuid))
  expect(optionsIn(reopened)).toMatchObject(optionsIn(written))
  const { title, content, videoSrc, videoSrcs, videoDuration, topic, at_users, activity, circle, room } = written
  expect(reopened).toMatchObject({ title, content, videoSrc, videoSrcs, videoDuration, topic, at_users })
  expect(reopened).toMatchObject({ activity, circle, room })
  // Nobody else can read a scheduled item.
  expect((await agent(news.particulars, { new: uuid })).status).toBe(404)
  const draft = await create({ is_release: 0 })
  const drafts = async (by: typeof guest) => (await by(news.draftsList, { page: 1 })).body.data.map((one) => one.uuid)
  expect([await drafts(reader), await drafts(agent)].map((all) => all.includes(draft))).toEqual([true, false])
  expect(await drafts(reader)).not.toContain(uuid)
  expect((await agent(news.particulars, { new: draft })).status).toBe(404)
  const listed = async (operation: typeof news.createCenter | typeof news.scheduledNews) =>
    (await reader(operation as typeof news.scheduledNews)).body.data.data.map((work) => work.uuid)
  const [scheduled, published] = [await listed(news.scheduledNews), await listed(news.createCenter)]
  expect([uuid, draft].map((one) => [scheduled.includes(one), published.includes(one)])).toEqual([
    [true, false],
    [false, false],
  ])
})

it('lists an item only in the activity for which it was written', async () => {
  const [first, second] = (await guest(news.activityList)).body.data as [Activity, Activity]
  const uuid = await create({ activity: second.uuid })
  const joined = async ({ uuid: id }: Activity) =>
    (await guest(news.activityDetail, { id })).body.data.some((item) => item.uuid === uuid)
  expect([await joined(first), await joined(second)]).toEqual([false, true])
})

it('pins works and files them into collections, only for their author', async () => {
  const [first, second, third] = [await create(), await create(), await create()]
  const [own, other] = ['甲', '乙'].map((name) => newTag(name, people[0]!.id)) as [Tag, Tag]
  const filed = async ({ id, uid }: Tag) =>
    (await guest(news.tagNewsList, { params: { collection_id: id, uid, page: 1 } })).body.data.data.map(
      (work) => work.uuid,
    )
  const works = async () =>
    (await guest(news.getPersonalHomeNewsList, { uid: people[0]!.id, news_type: -1, page: 1 })).body.data.data.map(
      (work) => work.uuid,
    )
  const change = async (by: typeof guest) => [
    (await by(news.newsDoTop, { news_id: second, action: 1 })).status,
    (await by(news.newsTagLineCreate, { user_tag_id: own.id, related_id: first })).status,
    (await by(news.newsTagLineCreate, { user_tag_id: own.id, related_id: second })).status,
    (await by(news.newsTagEdit, { id: own.id, name: '丙' })).status,
  ]
  expect([await change(guest), await change(agent)]).toEqual([Array(4).fill(401), [403, 403, 403, 404]])
  expect(await change(reader)).toEqual(Array(4).fill(200))
  expect([await filed(own), await filed(other), own.name, other.name]).toEqual([[second, first], [], '丙', '乙'])
  expect((await works()).slice(0, 3)).toEqual([second, third, first])
  await reader(news.newsTagLineDelete, { id: second })
  await reader(news.newsDoTop, { news_id: second, action: 0 })
  expect([await filed(own), (await works()).slice(0, 3)]).toEqual([[first], [third, second, first]])
  const all = async (by: typeof guest) => (await by(news.newsTagAll)).body.data.map(({ name }) => name)
  expect(await all(reader)).toEqual(expect.arrayContaining(['丙', '乙']))
  expect(await all(agent)).not.toContain('丙')
})

it('keeps likes, comments and the date through an edit', async () => {
  const liked = items.find(
    (item) => item.by === people[0]!.id && !item.draft && item.earlier.like && commentsOn(item).length,
  )!
  const { like_count, comment_count, created_at } = await read(liked.uuid)
  await edit(liked.uuid, { title: '改过' })
  expect(await read(liked.uuid)).toMatchObject({ like_count, comment_count, created_at, detail: { contnet: '正文' } })
})

it('refuses a price for a short video in an edit, and one above 200', async () => {
  const price = async (video_time: number, charge_price = 5) =>
    (await reader(news.createrPay, { news_lists_id: await create({ news_type: 1, video_time }), charge_price })).status
  expect([await price(60), await price(61), await price(61, 201)]).toEqual([422, 200, 422])
})

it('makes a link card only of the fields that it shows', async () => {
  const room = rooms.find(onShelf)!
  const uuid = await create({ outer_chain: { type: 'room', id: room.uuid, roomInfo: { ...room, name: '假的' } } })
  const { name, cover, JYLX, ZJ, SJ, LRLX } = room
  expect((await read(uuid, guest)).outer_chain!.roomInfo).toEqual({ uuid: room.uuid, name, cover, JYLX, ZJ, SJ, LRLX })
})

it('changes and removes the vote of a draft, but never a published one', async () => {
  const vote = (...options: string[]) => ({ vote_title: '选哪个', vote: options })
  const uuid = await create({ ...vote('甲', '乙'), is_release: 0 })
  await edit(uuid, { ...vote(), is_release: 0 })
  expect((await read(uuid)).vote).toBeUndefined()
  await edit(uuid, vote('丙', '丁'))
  await agent(news.vote, { new: uuid, type: 'vote', vote: '丁' })
  for (const change of [{ is_release: 0 as const }, vote('戊', '己'), vote()]) await edit(uuid, change)
  expect((await read(uuid)).votes).toEqual({ 丙: 0, 丁: 1 })
})

it('keeps a refused edit as one draft beside the published item until an edit is accepted', async () => {
  const uuid = await create()
  const kept = () => items.filter(({ draft, body }) => draft && body.includes('保证升值')).map(({ body }) => body)
  for (const contnet of ['保证升值', '总价<300万，保证升值，面积>90平'])
    expect((await edit(uuid, { contnet })).status).toBe(422)
  expect(kept()).toEqual(['总价<300万，保证升值，面积>90平'])
  expect((await read(uuid, guest)).detail.contnet).toBe('正文')
  await edit(uuid, { contnet: '总价<300万，面积>90平' })
  expect([kept(), (await read(uuid, guest)).priveiw]).toEqual([[], '总价<300万，面积>90平'])
  await reader(news.homeCompile, { title: '保证升值', new: uuid } as never)
  const whole = { title: '保证升值', body: '总价<300万，面积>90平', refused: true }
  expect(items.find(({ editOf }) => editOf === itemOf(uuid)!.id)).toMatchObject(whole)
})

it('stores one item for a text that is sent repeatedly with the same key', async () => {
  const send = (more: Partial<NewsDraft> = {}) => create({ writing: 'one text', ...more })
  const saved = await send({ is_release: 0 })
  expect(await send()).toBe(saved)
  expect(await send({ contnet: '改过' })).toBe(saved)
  // If a published item is saved as a draft, readers keep the published version.
  const draft = await send({ contnet: '再改', is_release: 0 })
  expect(await send({ contnet: '保证升值' })).toBe(draft)
  expect([draft === saved, (await read(saved)).detail.contnet]).toEqual([false, '改过'])
  expect(await send({ contnet: '再改' })).toBe(saved)
  expect([itemOf(draft), (await read(saved)).detail.contnet]).toEqual([undefined, '再改'])
  // Without `edits`, a text with another key (`writing`) or by another user becomes a new item.
  const others = [await send({ writing: 'another' }), await create({ writing: 'one text' }, agent)]
  expect(new Set([saved, ...others]).size).toBe(3)
  expect(await send({ writing: 'later', edits: saved })).toBe(saved)
  // Publishing the older text is refused: the text with the key `later` has replaced it.
  expect(await send()).toBeUndefined()
  const edit = await send({ is_release: 0, contnet: '各改各的' })
  expect([itemOf(edit)!.editOf, itemOf(saved)!.body]).toEqual([itemOf(saved)!.id, '正文'])
})

it('updates a draft that is saved again, unless another phone has changed it', async () => {
  const draft = { is_release: 0 as const, edits: await create({ is_release: 0, writing: 'first' }) }
  const { writing: after } = await read(draft.edits)
  expect(await create({ ...draft, after, writing: 'second', contnet: '新的' })).toBe(draft.edits)
  const apart = await create({ ...draft, after, writing: 'third', contnet: '旧的' })
  await reader(news.delectNews, { type: draft.edits, draft: true, after })
  expect([itemOf(draft.edits)?.body, itemOf(apart)?.body]).toEqual(['新的', '旧的'])
  expect(await create({ edits: draft.edits, after, writing: 'fourth' })).not.toBe(draft.edits)
  // An older version doesn't replace the published text.
  expect(await create({ edits: draft.edits, writing: 'second', contnet: '新的' })).toBe(draft.edits)
  expect(await create({ edits: draft.edits, after, writing: 'fifth' })).toBeUndefined()
})

it('withdraws a scheduled item when its author saves it as a draft', async () => {
  const later = { release_time: '2099-01-01 08:00' }
  const uuid = await create(later)
  expect(await create({ ...later, contnet: '先缓缓', edits: uuid, is_release: 0 })).toBe(uuid)
  expect(itemOf(uuid)).toMatchObject({ draft: true, body: '先缓缓' })
  // An edit from another phone, which still shows the item as scheduled, schedules it again.
  await reader(news.homeCompile, { contnet: '核实过了', new: uuid } as never)
  const { draft, at } = itemOf(uuid)!
  expect([draft, at > Date.now()]).toEqual([false, true])
})

it('notifies each mentioned user once, without naming an anonymous author', async () => {
  const [first, second] = [people[1]!.id, people[2]!.id]
  const uuid = await create({ news_type: 3, anonymous: 1, at_users: [first], is_release: 0 })
  const { id } = itemOf(uuid)!
  const told = () => messages.filter(({ item }) => item === id).map(({ to }) => to)
  expect(told()).toEqual([])
  await edit(uuid)
  await edit(uuid, { at_users: [first, second] })
  expect(told()).toEqual([second, first])
  // Another tab still shows the item as a draft.
  await reader(news.delectNews, { type: uuid, draft: true })
  expect(told()).toEqual([second, first])
  await reader(news.delectNews, { type: uuid })
  expect(told()).toEqual([])
})

it('keeps items for followers out of collections and discussions', async () => {
  const { id, uid } = tags.find((tag) => tag.uid === people[0]!.id)!
  const question = await create({ news_type: 3, title: '问' }, agent)
  const uuid = await create({ news_type: 4, news: question, view_scope: 3, user_tag_id: id })
  const seen = async (by: typeof guest) => {
    const thread = (await by(news.particulars, { new: question })).body as NewsThread
    const filed = (await by(news.tagNewsList, { params: { collection_id: id, uid, page: 1 } })).body.data.data
    return [
      JSON.stringify(thread).includes('"content":"正文","cover"'),
      thread.other_answer!.length,
      filed[0]!.uuid === uuid,
    ]
  }
  expect([await seen(reader), await seen(guest)]).toEqual([
    [true, 1, true],
    [false, 0, false],
  ])
})

it('draws the watermark into a picture', async () => {
  const corner = async (suffix: string) => {
    const picture = await (await files.request(`/oss/seed/river1-1.svg${suffix}`)).arrayBuffer()
    return sharp(picture).resize(200, 150).extract({ left: 150, top: 135, width: 50, height: 15 }).raw().toBuffer()
  }
  const [bare, marked] = [await corner(''), await corner(watermarkSuffix('林晓雯'))]
  expect(Math.max(...marked.map((value, at) => Math.abs(value - bare[at]!)))).toBeGreaterThan(30)
})

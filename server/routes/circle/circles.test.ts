import { expect, it } from 'vitest'
import * as circle from '../../../src/api/circle'
import * as news from '../../../src/api/news'
import * as payment from '../../../src/api/payment'
import * as common from '../../../src/api/public'
import * as shop from '../../../src/api/shopOrder'
import * as user from '../../../src/api/user'
import type { Id } from '../../../src/model/answer'
import type { LegacyPostDraft } from '../../../src/model/legacyCircle'
import { as } from '../../as'
import { findPost, posts } from '../../data/circlePosts'
import { clubs, memberOf, memberships } from '../../data/circles'
import { purseOf } from '../../data/wallets'
import { people } from '../../data/people'

const [reader] = people
const paid = clubs.find((one) => one.price && !memberOf(reader, one.id))!
const joined = clubs.find((one) => memberOf(reader, one.id) && one.owner !== reader!.id)!
const text = {
  images: [],
  attachments: [],
  types: 1,
  is_original: 0,
  task_id: 0,
  label_id: [],
  punch_clock_id: 0,
} as const
const entry = {
  ...text,
  special_column_id: 0,
  theme_ids: [],
  remark: '',
  publish_time: '',
  address_name: '',
  address: '',
}
const draft = { ...entry, images: [], attachments: [], label_id: [], lng: '', lat: '' }

const payFor = async (call: ReturnType<typeof as>, commodity: Id) => {
  const { data } = (await call(payment.placeOrder, { commodity, pay_type: 'balance', price: 0.01 })).body
  await call(payment.inspectPassWord, { password: '123456' })
  return call(payment.userBalancePay, { order_number: data.system_order, callback: '' })
}

it('admits no member to a paid circle, and shows nothing of it, before the order is paid', async () => {
  const call = as(1)
  const post = posts.find(({ club, attachments }) => club === paid.id && attachments.length)!
  post.content = post.content.padEnd(120, '。') + '最后一句'
  const read = async () => (await call(circle.circleArticleInfo, { circles_article_id: post.id })).body.data
  expect(await read()).toMatchObject({ is_join: false, attachments: [], article_comment: { list: [] } })
  const found = { title: post.content.slice(0, 12), type: '4', page: 1 } as const
  const elsewhere = JSON.stringify([
    (await call(common.homeSearch, { params: found })).body,
    (await call(news.worksCenterCircleList, { params: { uid: post.by, page: 1 } })).body,
  ])
  expect(elsewhere).toContain(found.title)
  expect(elsewhere).not.toContain('最后一句')

  const { data } = (await call(circle.circleJoin, { circles_id: paid.id, join_type: 1 })).body
  expect(data.price).toBe(paid.price)
  const write = () => call(circle.circleArticleCreate, { ...draft, circle_id: paid.id, content: '大家好' })
  expect((await write()).status).toBe(403)

  await payFor(call, data.id)
  expect(await read()).toMatchObject({ is_join: true, attachments: post.attachments })
  const [bought] = (await call(shop.getShop, { order_type: 'circle', page: 1 })).body.list
  expect(bought).toMatchObject({ order_total_price: paid.price, news_list: { title: paid.title } })
  expect((await call(payment.placeOrder, { commodity: data.id, pay_type: 'balance' })).status).toBe(422)
  expect((await write()).status).toBe(200)
})

it('publishes a paid question after the payment, and shows its answer only to the asker', async () => {
  const call = as(1)
  const asked = { question_uid: joined.owner, anonymous: 0, pay_money: 9 } as const
  const question = { content: '阳台可以封吗？', images: [], ...asked }
  const { data } = (await call(circle.circleQuestionCreate, { circles_id: joined.id, ...question })).body
  const shown = () => posts.find(({ content }) => content === question.content)!
  expect((await call(circle.circleArticleInfo, { circles_article_id: shown().id })).status).toBe(404)
  await payFor(call, data.CommdoityOrder!.id)
  const about = { circles_article_id: shown().id }
  expect((await call(circle.circleArticleInfo, about)).status).toBe(200)

  const owner = as(people.findIndex(({ id }) => id === joined.owner) + 1)
  const answer = await owner(circle.circleArticleCommentCreate, { ...about, circle_id: joined.id, content: '可以' })
  const { id } = answer.body.data
  for (const { status } of [
    await owner(circle.circleArticleCommentDelete, { circles_article_comment_id: id }),
    await owner(circle.circleCommentDelete, { ids: [id] }),
    await owner(circle.circleArticleDelete, about),
  ])
    expect(status).toBe(403)
  // The asker has paid for the owner's answers, so these can't be deleted. If the asker's comment is deleted, the
  // owner's reply to it stays.
  const more = await call(circle.circleArticleCommentCreate, { ...about, circle_id: joined.id, content: '几楼？' })
  const thread = { circles_article_comment_id: more.body.data.id }
  await owner(circle.circleArticleCommentReply, { ...thread, circle_id: joined.id, content: '六楼以下' })
  expect((await owner(circle.circleArticleCommentDelete, thread)).status).toBe(200)
  expect((await call(circle.circleArticleCommentList, about)).body.data.list).toMatchObject([
    { content: '六楼以下' },
    { content: '可以' },
  ])
})

it('charges an application once, and refunds it when it is refused or withdrawn', async () => {
  const call = as(2)
  const one = clubs.find(({ id, price, owner }) => price && price < 1000 && owner !== people[1]!.id && id !== paid.id)!
  memberships.splice(0, Infinity, ...memberships.filter(({ club, uid }) => club !== one.id || uid !== people[1]!.id))
  one.config.is_approve = 1
  const about = { circles_id: one.id }
  const before = purseOf(people[1]!).coins
  const { id } = (await call(circle.circleJoin, { ...about, join_type: 2 })).body.data
  expect((await payFor(call, id)).body.message).toBe('成功')
  expect((await call(circle.circleJoin, { ...about, join_type: 2 })).status).toBe(422)
  expect((await call(payment.placeOrder, { commodity: id, pay_type: 'balance' })).status).toBe(422)

  const owner = as(people.findIndex(({ id: uid }) => uid === one.owner) + 1)
  const other = memberships.find(({ club, role }) => club === one.id && role === 5)!
  const turnDown = (uid: number) => owner(circle.circleApprovalReject, { ...about, uid })
  expect((await turnDown(other.uid)).status).toBe(422)
  expect((await turnDown(people[1]!.id)).status).toBe(200)
  expect(purseOf(people[1]!).coins).toBe(before)

  await payFor(call, (await call(circle.circleJoin, { ...about, join_type: 2 })).body.data.id)
  expect(purseOf(people[1]!).coins).toBeLessThan(before)
  expect((await call(circle.circleExit, { ...about, uid: people[1]!.id })).status).toBe(200)
  expect(purseOf(people[1]!).coins).toBe(before)
})

it('gives rights only to owners and administrators', async () => {
  const call = as(1)
  const post = posts.find(({ club, by }) => club === joined.id && by !== reader!.id)!
  const [one, about] = [{ circles_article_id: post.id }, { circles_id: joined.id }]
  for (const { status } of [
    await call(circle.circleArticleTop, one),
    await call(circle.circleArticleDelete, one),
    await call(circle.circleAdmin, { ...about, uid: reader!.id }),
    await call(circle.circleManageEdit, { ...about, no_new_join: 1 }),
    await call(circle.circleColumnCreate, { ...about, title: '我的' }),
  ])
    expect(status).toBe(403)
  expect(findPost(post.id)).toBe(post)
  expect(
    [
      (await call(circle.circleArticleLike, one)).body.data,
      (await call(circle.circleArticleLike, one)).body.data,
    ].toSorted(),
  ).toEqual([false, true])
})

it('has the same circles and rights in the older operations', async () => {
  const [call, owner] = [as(1), as(people.findIndex(({ id }) => id === joined.owner) + 1)]
  const about = { circle: joined.id }
  const post: LegacyPostDraft = {
    ...about,
    content: '从旧页面发布',
    cover: [],
    file: [],
    topic: [],
    to: 1,
    type: 2,
    original: 0,
  }
  expect((await call(user.dataRelease, post)).status).toBe(403)
  await owner(user.dataRelease, post)
  const { list } = (await call(circle.circleArticleList, { circle_id: joined.id, page: 1 })).body.data
  expect(list.find(({ content }) => content === post.content)).toMatchObject({ type: 3 })

  const topic = { ...about, topic: '新话题' }
  expect((await call(user.postTopic, topic)).status).toBe(403)
  await owner(user.postTopic, topic)
  expect(joined.labels.at(-1)!.title).toBe(topic.topic)
})

it('refuses a circle that looks like an existing one', async () => {
  const found = async (title: string) =>
    (await as(9)(circle.circleCreate, { title, avatar: '', theme_id_array: [], is_pay: 1, pay_number: 199 } as never))
      .status
  const { title } = paid
  expect([await found(`${title}\u200B`), await found(`${title[0]} ${title.slice(1)}`)]).toEqual([422, 422])
  expect(await found(`${title}二`)).toBe(200)
})

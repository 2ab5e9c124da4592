import { expect, it } from 'vitest'
import * as circle from '../../../src/api/circle'
import * as payment from '../../../src/api/payment'
import { circleRole, type CircleArticleDraft } from '../../../src/model/circle'
import { joiningMethod, membershipTerm, permission } from '../../../src/model/circleSettings'
import { as } from '../../as'
import { addPost, addRemark, noDetails } from '../../data/circlePosts'
import { addMembership, createClub, membershipIn, themes } from '../../data/circles'
import type { Club } from '../../data/circleTypes'
import { people } from '../../data/people'
import { moneyOf, purseOf } from '../../data/wallets'
import { ago } from '../../data/seed'

const [owner, member, other] = [as(1), as(2), as(3)]
const [ownerId, memberId, otherId] = people.map(({ id }) => id) as [number, number, number]
const entry: Omit<CircleArticleDraft, 'circle_id' | 'content'> = {
  ...noDetails,
  images: [],
  attachments: [],
  types: 1,
  is_original: 0,
  task_id: 0,
  label_id: [],
  punch_clock_id: 0,
  special_column_id: 0,
  publish_time: '',
}
let made = 0
const found = (values: Partial<Club> = {}) => {
  const one = createClub({
    title: `改动${++made}`,
    avatar: '',
    themes: [],
    price: 0,
    pay_type: 2,
    owner: ownerId,
    ...values,
  })
  return { one, about: { circles_id: one.id } }
}

it('changes only the chosen member', async () => {
  const { one, about } = found()
  for (const uid of [memberId, otherId]) addMembership(one, uid)
  const uid = otherId
  const roles = async () => {
    const { administration, user } = (await owner(circle.circleUserList, about)).body.data
    return [...administration, ...user].map((row) => [row.uid, row.role])
  }
  const { admin, member: ordinary } = circleRole
  const [first, second] = [
    [ownerId, 1],
    [memberId, ordinary],
  ]
  await owner(circle.circleAdmin, { ...about, uid })
  expect(await roles()).toEqual([first, [uid, admin], second])
  await owner(circle.circleAdminCancel, { ...about, uid })
  expect(await roles()).toEqual([first, second, [uid, ordinary]])
  await owner(circle.circleBlackCreate, { ...about, uid })
  expect((await owner(circle.circleBlackList, about)).body.data).toMatchObject([{ uid }])
  expect(await roles()).toEqual([first, second])
  expect((await other(circle.circleJoin, { ...about, join_type: 1 })).status).toBe(403)
  await owner(circle.circleBlackCancel, { ...about, uid })
  expect(await roles()).toHaveLength(3)
  await owner(circle.circleUserRemove, { ...about, uid })
  expect(await roles()).toEqual([first, second])
  await member(circle.circleExit, { ...about, uid: memberId })
  expect(await roles()).toEqual([first])
})

it('changes only the chosen column and label', async () => {
  const { one, about } = found()
  for (const title of ['甲', '乙', '丙']) {
    await owner(circle.circleColumnCreate, { ...about, title })
    await owner(circle.circleLabelsEdit, { ...about, title, type: 1, is_all: 1, is_subject: 1 })
  }
  const columns = async () => (await member(circle.circleColumnList, about)).body.data.map(({ title }) => title)
  const labels = async () =>
    (await member(circle.circleLabelsList, about)).body.data.map(({ title, is_subject }) => title + is_subject)
  const [first, column] = one.columns.map(({ id }) => id)
  const post = addPost({ club: one.id, by: ownerId, content: '收进专栏' })
  await owner(circle.circleColumnJoin, { special_column_id: column!, circles_article_id: post.id })
  expect(post.columns).toEqual([column])
  await owner(circle.circleColumnEdit, { special_column_id: column!, title: '新' })
  expect(await columns()).toEqual(['甲', '新', '丙'])
  await owner(circle.circleColumnSort, { ...about, sort: one.columns.map(({ id }, at) => ({ id, sort: 3 - at })) })
  expect(await columns()).toEqual(['丙', '新', '甲'])
  await owner(circle.circleColumnDelete, { special_column_id: first! })
  expect([await columns(), post.columns]).toEqual([['丙', '新'], [column]])

  const id = one.labels[1]!.id
  const edited = { ...about, id, title: '新', type: 1, is_all: 1, is_subject: 0 } as const
  expect((await member(circle.circleLabelsUpdate, edited)).status).toBe(403)
  await owner(circle.circleLabelsUpdate, edited)
  expect(await labels()).toEqual(['甲1', '新0', '丙1'])
  await owner(circle.circleLabelsDelete, { ...about, id })
  expect(await labels()).toEqual(['甲1', '丙1'])
})

it('pins, unpins and deletes only the chosen comment', async () => {
  const { one } = found()
  addMembership(one, memberId)
  const post = addPost({ club: one.id, by: ownerId, content: '谈谈' })
  const [first] = ['甲', '乙', '丙'].map((content) => addRemark({ post: post.id, by: memberId, content }))
  const said = async () =>
    (await member(circle.circleArticleCommentList, { circles_article_id: post.id })).body.data.list.map(
      ({ content }) => content,
    )
  const chosen = { circles_article_comment_id: first!.id }
  expect((await member(circle.circleArticleTopReply, chosen)).status).toBe(403)
  await owner(circle.circleArticleTopReply, chosen)
  expect(await said()).toEqual(['甲', '丙', '乙'])
  await owner(circle.circleArticleTopReply, { ...chosen, release: 1 })
  expect(await said()).toEqual(['丙', '乙', '甲'])
  expect((await other(circle.circleArticleCommentDelete, chosen)).status).toBe(403)
  await member(circle.circleArticleCommentDelete, chosen)
  expect(await said()).toEqual(['丙', '乙'])
})

it('removes only the chosen entries of the reader’s history', async () => {
  const { one } = found()
  const [first, second] = ['甲', '乙'].map((content) => addPost({ club: one.id, by: ownerId, content }))
  const about = (post = first) => ({ circles_article_id: post!.id })
  for (const post of [first, second]) {
    for (const operation of [circle.circleArticleInfo, circle.circleArticleLike, circle.circleArticleCollect])
      await owner(operation as typeof circle.circleArticleInfo, about(post))
    await owner(circle.circleArticleCommentCreate, { ...about(post), circle_id: one.id, content: `评${post!.content}` })
  }
  for (const [list, remove, field] of [
    [circle.circleBrowseList, circle.circleBrowseDelete, 'article_id'],
    [circle.circleLikeList, circle.circleLikeDelete, 'id'],
    [circle.circleCollectList, circle.circleCollectDelete, 'id'],
    [circle.circleCommentList, circle.circleCommentDelete, 'id'],
  ] as const) {
    const rows = async () =>
      (await owner(list as typeof circle.circleLikeList, { page: 1 })).body.data.list.filter(
        ({ CirclesArticleModel }) => [first!.id, second!.id].includes(Number(CirclesArticleModel.id)),
      )
    const before = await rows()
    expect(before.map(({ article_id }) => article_id)).toEqual([second!.id, first!.id])
    await owner(remove, { ids: [before[1]![field]] })
    expect((await rows()).map(({ article_id }) => article_id)).toEqual([second!.id])
  }
})

it('lets nobody join a closed circle or one by invitation, and charges the fee of its own', async () => {
  const { one, about } = found({ price: 168 })
  const join = async () => (await member(circle.circleJoin, { ...about, join_type: 2 })).status
  for (const joining_method of [joiningMethod.closed, joiningMethod.invited]) {
    one.config.joining_method = joining_method
    expect(await join()).toBe(403)
  }
  one.config.joining_method = joiningMethod.paid
  expect(await join()).toBe(200)
  expect(membershipIn(one.id, memberId)).toBeUndefined()
})

it.each([
  ['before its end', -5, 140],
  ['within a month after it', 5, 160],
  ['later', 40, 180],
])('charges the discount for a renewal %s, and adds a year', async (_, days, price) => {
  const { one, about } = found({ price: 200 })
  Object.assign(one.config, { first_renew: 0.7, centre_renew: 0.8, after_renew: 0.9 })
  const own = addMembership(one, memberId, circleRole.member, { expires: ago(days) })
  const { coins } = purseOf(people[1]!)
  const { data } = (await member(circle.circleRenewUser, about)).body
  expect(data.price).toBe(price)
  const order = (await member(payment.placeOrder, { commodity: data.id, pay_type: 'balance' })).body.data
  await member(payment.inspectPassWord, { password: '123456' })
  await member(payment.userBalancePay, { order_number: order.system_order, callback: '' })
  expect(coins - purseOf(people[1]!).coins).toBe(price * 100)
  const from = days < 0 ? ago(days - 365) : ago(-365)
  expect(own.expires.slice(0, 10)).toBe(from.slice(0, 10))
})

it('permits writing, managing and changing to the right roles', async () => {
  const { one, about } = found()
  const { partner, guest, admin, member: ordinary } = circleRole
  const roles = { 圈主: 1, 合伙人: 4, 嘉宾: 5, 管理员: 6, 成员: 7, 外人: 8 }
  for (const [at, role] of [partner, guest, admin, ordinary].entries()) addMembership(one, people[at + 3]!.id, role)
  const post = addPost({ club: one.id, by: people[6]!.id, content: '成员写的' })
  const circles_article_id = post.id
  const allowed = async (act: (call: typeof owner) => Promise<{ status: number }>) => {
    const names = []
    for (const [name, account] of Object.entries(roles)) if ((await act(as(account))).status === 200) names.push(name)
    return names.join(' ')
  }
  const draft = { ...entry, circle_id: one.id }
  const write = () => allowed((call) => call(circle.circleArticleCreate, { ...draft, content: '写一句' }))
  const comment = () =>
    allowed((call) => call(circle.circleArticleCommentCreate, { circles_article_id, circle_id: one.id, content: '好' }))
  for (const [level, names] of [
    [permission.everybody, '圈主 合伙人 嘉宾 管理员 成员'],
    [permission.heads, '圈主 合伙人 管理员'],
    [permission.headsAndGuests, '圈主 合伙人 嘉宾 管理员'],
  ] as const) {
    Object.assign(one.config, { publish_permission: level, comment_permission: permission.everybody })
    expect([await write(), await comment()]).toEqual([names, '圈主 合伙人 嘉宾 管理员 成员'])
    Object.assign(one.config, { publish_permission: permission.everybody, comment_permission: level })
    expect([await write(), await comment()]).toEqual(['圈主 合伙人 嘉宾 管理员 成员', names])
  }
  const challenge = { circle_id: one.id, title: '早起', description: '', total_days: 7, end_date: '-1', show_type: 0 }
  for (const act of [
    (call) => call(circle.circleArticleTop, { circles_article_id }),
    (call) => call(circle.circleArticleEssence, { circles_article_id }),
    (call) => call(circle.circleHomeworkCreate, { ...about, content: '作业' }),
    (call) => call(circle.circleClockCreate, { ...challenge, show_type: 0 }),
    (call) => call(circle.circleColumnCreate, { ...about, title: '专栏' }),
  ] satisfies Parameters<typeof allowed>[0][])
    expect(await allowed(act)).toBe('圈主 合伙人 管理员')
  expect(
    await allowed((call) => call(circle.circleArticleEdit, { ...draft, circles_article_id, content: '改了' })),
  ).toBe('成员')
  expect(post.content).toBe('改了')
})

it('pays a reward for a post to its author, not to the circle’s owner', async () => {
  const { one } = found()
  addMembership(one, memberId)
  const { id } = addPost({ club: one.id, by: memberId, content: '原创' })
  const earned = () => [ownerId, memberId].map((uid) => moneyOf(uid).income + moneyOf(uid).pending)
  const [owners, members] = earned() as [number, number]
  const { commodity } = (await other(payment.circleRewardPost, { id })).body.data
  const order = { commodity: commodity.id, pay_type: 'balance', price: 20 } as const
  const { system_order } = (await other(payment.placeOrder, order)).body.data
  await other(payment.inspectPassWord, { password: '123456' })
  await other(payment.userBalancePay, { order_number: system_order, callback: '' })
  expect(earned()).toEqual([owners, members + 2000])
})

it('founds a circle with the chosen themes, fee and term, and opens it after a pause as it was', async () => {
  const [, theme] = themes
  const form = { avatar: 'a.svg', theme_id_array: [theme!.id], pay_number: 168, pay_type: membershipTerm.commonEnd }
  for (const [title, is_pay, price, method] of [
    ['收费的圈子', 1, 168, joiningMethod.paid],
    ['免费的圈子', 0, 0, joiningMethod.free],
  ] as const) {
    const { id } = (await owner(circle.circleCreate, { ...form, title, is_pay, label_id: '', checked: '1' })).body.data
    const about = { circles_id: id }
    expect((await member(circle.circleInfo, about)).body.data).toMatchObject({
      title,
      is_pay,
      pay_number: price,
      number_people: 1,
      CirclesThemeModel: [theme],
      ...(price && { pay_type: membershipTerm.commonEnd }),
    })
    for (const [no_new_join, joining_method] of [
      [1, joiningMethod.closed],
      [0, method],
    ] as const) {
      await owner(circle.circleManageEdit, { ...about, no_new_join })
      expect((await member(circle.circleManage, about)).body.data).toMatchObject({ joining_method })
    }
  }
})

/** Ends records, such as a listing or a membership, and checks what refers to them. */
import { expect, it } from 'vitest'
import * as broker from '../src/api/broker'
import * as circle from '../src/api/circle'
import { sendSms } from '../src/api/login'
import * as commodity from '../src/api/commodity'
import * as mechanism from '../src/api/mechanism'
import * as news from '../src/api/news'
import * as payment from '../src/api/payment'
import * as room from '../src/api/room'
import * as user from '../src/api/user'
import type { Id } from '../src/model/answer'
import { as } from './as'
import { endAccount } from './data/accountEndings'
import { agencies, memberOf, startClosing } from './data/agencies'
import { addMessage, chatBetween } from './data/chats'
import { addPost, addRemark, findPost } from './data/circlePosts'
import { clubs, createClub, addMembership, membershipIn, membersOf, ownedBy } from './data/circles'
import { comments, commentsOn } from './data/comments'
import { clients, deals, findClient, hasDeal, invitations, viewings } from './data/customers'
import { endListing } from './data/endings'
import { messages, wordsOf } from './data/messages'
import { isPublished, itemOf, items, newItem, type Item } from './data/news'
import { showCard } from './data/newsViews'
import { findSale, sales, type Sale } from './data/orders'
import { markPaid } from './data/payments'
import { changePhone } from './data/phoneChange'
import { people, userOf } from './data/people'
import { estates } from './data/projects'
import { blocks } from './data/relations'
import { findRow, rows } from './data/rooms'
import type { Row } from './data/roomTypes'
import { ago, DAY, stamp } from './data/seed'
import { earnings, moneyOf, totalOf, withdraw } from './data/wallets'
import { wares } from './data/wares'
import { storedFiles } from './files'
import { demandPayable } from './routes/wallet/payment'
import { pinnedItems } from './samples/newsSamples'

const [guest, reader, agent, head] = [as(0), as(1), as(2, '安居置业'), as(3, '安居置业')]
const agentUser = people[1]!
const agency = agencies[0]!
const text = async (answer: Promise<{ body: unknown }>) => JSON.stringify((await answer).body)

const shelved = (keeper: number) => rows.filter((row) => row.room && row.keeper === keeper && row.status === 5)
const isOffered = async ({ room: one }: Row) =>
  (await text(guest(room.SecondRoomList, { limit: 1000 } as never))).includes(one!.uuid)
const cooperating = (side: object) => {
  const [[kind, id]] = Object.entries(side) as [['rooms' | 'clients', number]]
  return invitations.filter((one) => one.status < 2 && one[kind].includes(id)).length
}

it('ends the cooperations of a deleted listing and of a deleted customer', async () => {
  const pairs = invitations.filter(({ status }) => status === 1).flatMap(({ accepted }) => accepted)
  const row = findRow(pairs[0]!.row)!
  const client = findClient(pairs.find((pair) => pair.row !== row.id)!.client)!
  const adviser = findClient(pairs[0]!.client)!.with_user
  const left = () => [cooperating({ rooms: row.id }), cooperating({ clients: client.id })]
  expect(left()).not.toContain(0)
  await head(room.deleteRoom, { id: row.room!.id })
  await head(broker.deleteClient, { id: client.id })
  expect([left(), await isOffered(row)]).toEqual([[0, 0], false])
  const heard = messages.filter(({ title }) => title === '合作已终止').map(({ to }) => to)
  expect(heard).toContain(adviser)
})

it('offers a home again when its contract falls through', async () => {
  const [row, client] = [
    shelved(agentUser.id)[0]!,
    clients.find((one) => one.with_user === agentUser.id && !hasDeal(one))!,
  ]
  const deal = { type: 'CS' as const, ershoufang: String(row.room!.id), KY: client.id, CJZJ: 300, CJRQ: '2024-05-01' }
  expect((await agent(broker.dealRoom, deal)).status).toBe(200)
  expect([row.status, hasDeal(client)]).toEqual([7, true])
  // The agent's page may still show buttons from before the sale.
  for (const room_status of [6, 8] as const)
    expect((await agent(broker.updateStatusByStatus, { id: row.id, room_status })).body).toMatchObject({
      message: '该房源已成交',
    })
  await reader(room.getInfoNotice, { id: row.id, path: '/pages/houseDetail/roomDetail/index' } as never)
  const [told, entry] = [messages.length, { id: row.room!.id, room: { SJ: 1 }, info: {}, rent: {} }]
  expect((await agent(room.SecondRoomEdit, entry as never)).status).toBe(200)
  expect(messages).toHaveLength(told)
  await agent(broker.contractUpdate, { contract_id: deals[0]!.id, status: 3, lose_efficacy: '买方放弃' } as never)
  expect([row.status, hasDeal(client)]).toEqual([6, false])
  await agent(broker.updateStatusByStatus, { id: row.id, room_status: 5 })
  expect(await isOffered(row)).toBe(true)
  await agent(room.SecondRoomEdit, { ...entry, room: { SJ: 2 } } as never)
  expect(messages[0]).toMatchObject({ to: people[0]!.id, title: '变价提醒' })
})

it('updates a changed phone number in the agencies that have the old one', () => {
  const [one, old] = [people[2]!, people[2]!.phone]
  changePhone(one, '13700000003')
  expect([memberOf(one, agency.id)!.LXDH, agency.operator_phone]).toEqual(['13700000003', '13700000003'])
  changePhone(one, old)
})

it('leaves a removed member’s listings and customers to the agency, and pays the member nothing more', async () => {
  const { uuid, XM } = memberOf(agentUser, agency.id)!
  const isTheirs = (deal: { by: number; agency?: Id }) => deal.by === agentUser.id && deal.agency === agency.id
  const { id: service, options } = wares.find(({ kind }) => kind === 'MECHANISM_PUBLISH')!
  const order = { commodity: service, pay_type: 'wechat', specifications_id: options[0]!.id } as const
  const open = findSale((await agent(payment.placeOrder, order)).body.data.system_order)!
  // An agency of another industry may not publish listings.
  expect((await as(7, '城市研究院')(payment.placeOrder, order)).status).toBe(403)
  const thanks = async (home: Row) => {
    const sent = { group: 'SECOND_HOUSE_REWARD', reward_type_id: home.room!.id } as const
    return (await reader(broker.rewardGroup, sent)).body.data?.commodity
  }
  const [kept, served] = [shelved(agentUser.id), clients.filter(({ with_user }) => with_user === agentUser.id)]
  expect(Math.min(kept.length, served.length)).toBeGreaterThan(0)
  const reward = await thanks(kept[0]!)
  const [toCome, signed] = [viewings.find(({ client }) => client === served[0]!.id)!, deals.find(isTheirs)!]
  toCome.DKRQ = '2099-01-01 10:00'
  agency.operator_phone = agentUser.phone
  const project = rows.find((row) => row.project && row.keeper === agentUser.id)!
  project.status = 6
  await head(user.deleteMechanismUser, { mechanism: agency.uuid, user: uuid })
  expect(project).toMatchObject({ status: 6, keeper: people[2]!.id })
  expect(await isOffered(kept[0]!)).toBe(false)
  expect(agency).toMatchObject({ operator_phone: people[2]!.phone, operate_card: '', operator_card_front: '' })
  for (const row of rows)
    if (row.agency === agency.id && row.status < 7) expect(row).not.toMatchObject({ keeper: agentUser.id })
  expect((await agent(room.uploadRoomErshoufang, { room: { JYLX: '出售' }, roomType: '住宅' } as never)).status).toBe(
    403,
  )

  expect(toCome.by).toBe(people[2]!.id)
  expect((await as(19, '安居置业')(broker.claimClient, { id: served[0]!.id })).status).toBe(200)
  expect(toCome.by).toBe(people[18]!.id)
  expect(await text(head(broker.contractDetail, { contract_id: signed.id }))).toContain(`"XM":"${XM}"`)
  expect((await reader(payment.placeOrder, { commodity: reward!, pay_type: 'wechat', price: '5' })).status).toBe(422)
  expect(() => demandPayable(open)).toThrow('你已不在该机构')
  expect((await head(broker.updateStatusByStatus, { id: kept[0]!.id, room_status: 1 })).status).toBe(200)
  kept[0]!.status = 5
  // The payment sheet was opened before the agent left. The listing's new agent gets the money.
  expect((await buy(reader, reward!, '5')).paid).toBe(true)
  expect(earnings[0]!.by).toBe(people[2]!.id)

  endListing(kept[0]!, 7)
  kept[0]!.keeper = agentUser.id
  await reader(room.houseComment, { id: kept[0]!.room!.uuid, comment: '卖掉了？' })
  expect(messages[0]).not.toMatchObject({ to: agentUser.id, title: '评论' })
})

it('takes the listings of a closed agency off the market, after its balance was paid out', async () => {
  const sold = rows.find(({ project, status }) => project && status === 5)!
  // Makes the project one of the closing agency.
  sold.project!.with_mechanism = agency.id
  const offered = [sold, ...rows.filter((row) => row.agency === agency.id && row.status === 5)]
  startClosing(agency, '')
  const close = async () => (await head(mechanism.mechanismLogoffSure, { uuid: agency.uuid, type: 'confirm' })).status
  expect(await close()).toBe(422)
  const code = { phone: agency.operator_phone!, type: 'MECHANISM_LOGOFF' } as const
  expect((await head(sendSms, code)).body.message).toBe('机构账户还有余额，请先提现')
  withdraw({ by: agency.uuid, price: moneyOf(agency.uuid).income - 700, card: '' })
  expect(await close()).toBe(200)
  const { income, pending } = moneyOf(agency.uuid)
  expect(income + pending).toBe(0)

  expect(offered.length).toBeGreaterThan(0)
  for (const row of offered) expect(row.status).toBe(8)
  expect(await text(guest(room.findHouseList, { with_mechanism: agency.id, limit: 1000 }))).toContain('"data":[]')
  expect(clients.some((client) => client.agency === agency.id)).toBe(false)
  const community = estates.find((one) => one.with_mechanism === agency.id)!
  expect(await text(guest(room.roomProjectInfo, community.id))).not.toContain(userOf(community.with_user)!.phone)
})

const post = async (by: typeof reader, more: object) =>
  (await by(news.homeCreate, { title: '', contnet: '正文', news_type: 2, is_release: 1, ...more })).body.uuid
/** Places an order, and marks it as paid through another app. */
async function buy(by: typeof reader, commodity: Id, price?: string): Promise<Sale> {
  const { body } = await by(payment.placeOrder, { commodity, pay_type: 'wechat', price })
  const sale = findSale(body.data?.system_order)!
  if (sale) markPaid(sale)
  return sale
}

it('keeps a bought article readable for its buyer after its readers were restricted', async () => {
  const author = as(3)
  const uuid = await post(author, { news_type: 0, title: '付费', charge_price: 5 })
  await buy(reader, (await reader(commodity.getNewsCommodityOrder, { id: uuid, order_from: 'NEWS_BUY' })).body.data.id)
  const readers = () =>
    Promise.all([reader, guest].map(async (by) => (await by(news.particulars, { new: uuid })).status))
  expect(await readers()).toEqual([200, 200])
  const later = { release_time: '2099-01-01 08:00' }
  await author(news.homeCompile, {
    new: uuid,
    contnet: '正文',
    news_type: 0,
    title: '付费',
    view_scope: 3,
    ...later,
  } as never)
  expect(await readers()).toEqual([200, 404])
  expect(isPublished(itemOf(uuid)!)).toBe(true)
})

it('removes a deleted post from every feed, and its comments from the notices', async () => {
  const feeds = async () =>
    (
      await Promise.all([
        text(guest(news.homeRecommendNewsList, { limit: 500 } as never)),
        text(guest(news.recommendTopList)),
      ])
    ).join()
  const [pinned] = pinnedItems as [Item]
  const writer = as(people.findIndex(({ id }) => id === pinned.by) + 1)
  await reader(news.homeLike, { type: 'comment', new: pinned.uuid, message: '别留下这句' } as never)
  const notices = () => text(writer(user.noticeMessageList, { type: 'call_me', page: 1 } as never))
  expect([(await feeds()).includes(pinned.uuid), (await notices()).includes('别留下这句')]).toEqual([true, true])
  await writer(news.delectNews, { type: pinned.uuid })
  expect([(await feeds()).includes(pinned.uuid), (await notices()).includes('别留下这句')]).toEqual([false, false])
})

it('reads cards and titles from the current records while these exist', async () => {
  const [home, asker] = [rows.find((row) => row.room && !row.agency && row.status === 5)!, as(2)]
  const linked = await post(asker, { outer_chain: { type: 'room', id: home.room!.uuid } })
  const question = await post(asker, { news_type: 3, title: '旧标题' })
  const answer = await post(as(12), { news_type: 4, news: question })
  const seen = () => [linked, answer].map((uuid) => showCard(itemOf(uuid)!, undefined))
  home.room!.name = '新名字'
  await asker(news.homeCompile, { new: question, title: '新标题', contnet: '正文', news_type: 3 } as never)
  expect(seen()).toMatchObject([{ outer_chain: { roomInfo: { name: '新名字' } } }, { title: '新标题' }])
  endListing(home, 8)
  expect(seen()[0]!.outer_chain).toBeUndefined()
})

it('counts only comments that the reader can see', async () => {
  const item = items.find((one) => isPublished(one) && commentsOn(one).some(({ parent }) => parent))!
  const answered = comments.get(commentsOn(item).find(({ parent }) => parent)!.parent!)!
  blocks.set(people[0]!, answered.by, true)
  const { body } = await reader(news.homeComment, { new: item.uuid } as never)
  const ids = new Set(JSON.stringify(body).match(/"id":2\d{5}\b/g))
  expect(showCard(item, people[0]).comment_count).toBe(ids.size)
  blocks.set(people[0]!, answered.by, false)
})

it('sells no question to a member who has left, and closes a question whose fee was returned', async () => {
  const club = createClub({ title: '问答圈', avatar: '', themes: [], price: 99, pay_type: 2, owner: people[2]!.id })
  const [asker, guests] = [people[0]!.id, [people[8]!, people[9]!]]
  for (const [id, role] of [[asker, 5], ...guests.map((one) => [one.id, 3] as const)] as const)
    addMembership(club, id, role)
  const about = { circles_id: club.id, uid: 0 }
  const ask = async (question_uid: number) => {
    const form = { ...about, content: '请教', question_uid, pay_money: 9 }
    return (await reader(circle.circleQuestionCreate, form as never)).body.data.CommdoityOrder!.id!
  }
  const [late, paid] = [await ask(guests[0]!.id), await buy(reader, await ask(guests[1]!.id))]
  for (const account of [9, 10]) await as(account)(circle.circleExit, about)
  expect([await buy(reader, late), paid.closed]).toEqual([undefined, true])

  const post = Number(paid.ware.about)
  membershipIn(club.id, asker)!.expires = ago(2)
  const scheduled = addPost({ club: club.id, by: asker, content: '定时', publish_time: ago(1).slice(0, 16) })
  await reader(circle.circleExit, about)
  expect(findPost(scheduled.id)).toBeUndefined()
  addRemark({ post, by: club.owner, content: '只给成员看' })
  expect(await text(reader(circle.circleArticleCommentList, { circles_article_id: post }))).not.toContain('成员看')
})

it('refunds a question that is deleted without an answer, and sells a renewal only when it is due', async () => {
  const club = clubs.find((one) => one.price && one.owner !== people[0]!.id)!
  const own = addMembership(club, people[0]!.id)
  const ask = async () => {
    const form = { circles_id: club.id, content: '请教', question_uid: club.owner, pay_money: 9 }
    const { CommdoityOrder } = (await reader(circle.circleQuestionCreate, form as never)).body.data
    return buy(reader, CommdoityOrder!.id!)
  }
  const [first, second] = [await ask(), await ask()]
  addRemark({ post: Number(second.ware.about), by: club.owner, content: '答' })
  for (const { ware } of [first, second]) await reader(circle.circleArticleDelete, { circles_article_id: ware.about! })
  expect([first.paid, second.paid]).toEqual([false, true])
  const heard = messages
    .filter(({ to, title }) => to === club.owner && title === '邀请')
    .map(({ content }) => wordsOf(content))
  expect(heard.slice(0, 2)).toEqual(['内容已删除', '内容已删除'])

  const renew = async () => (await reader(circle.circleRenewUser, { circles_id: club.id } as never)).body.data?.id
  expect(await renew()).toBeUndefined()
  own.expires = stamp(Date.now() + DAY)
  const ware = (await renew())!
  expect((await buy(reader, ware)).paid).toBe(true)
  expect(await buy(reader, ware)).toBeUndefined()
})

it('removes the homes, circles and posts of a deactivated account, and refunds other users', async () => {
  const one = people[0]!
  const own = rows.filter(({ keeper, status }) => keeper === one.id && status === 5)
  const [club, item] = [ownedBy([one.id])[0]!, items.find((other) => other.by === one.id && isPublished(other))!]
  Object.assign(club, { price: 10 })
  club.config.is_approve = 1
  const asking = people.findIndex(({ id }) => id !== one.id && !membershipIn(club.id, id)) + 1
  const fee = await buy(
    as(asking),
    (await as(asking)(circle.circleJoin, { circles_id: club.id, join_type: 2 })).body.data.id,
  )
  const taken = () => totalOf(earnings.filter(({ by, sale }) => by !== one.id && sale !== fee))
  const [before, orders] = [taken(), sales.length]
  expect(own.length).toBeGreaterThan(0)

  expect((await reader(user.canCel, { phone: one.phone })).body.message).toBe('账号还有余额，请先结清')
  await reader(user.clearMoney)
  expect((await reader(user.canCel, { phone: one.phone })).status).toBe(200)
  expect((await reader(user.logoffConfirm)).status).toBe(200)

  expect(own.map(({ status }) => status)).toEqual(own.map(() => 8))
  expect(club.owner).not.toBe(one.id)
  expect(earnings.find(({ sale }) => sale === fee)!.by).toBe(club.owner)
  expect(membersOf(club).filter(({ role }) => role === 1)).toMatchObject([{ uid: club.owner }])
  expect((await guest(news.particulars, { new: item.uuid })).status).toBe(404)
  expect([taken(), sales.length]).toEqual([before, orders])
})

it('removes the uploads of a deleted account, except those that other records still show', async () => {
  const [writer, one, other] = [as(9), people[8]!, people[2]!]
  const put = (name: string) => {
    const key = `${one.id}/news/${name}.jpg`
    storedFiles.set(key, { body: new Uint8Array(1), type: 'image/jpeg' })
    return key
  }
  const [posted, unsigned, quoted, sent] = ['posted1', 'unsigned1', 'quoted1', 'sent1'].map(put) as [
    string,
    string,
    string,
    string,
  ]
  const form = { news_type: 2, title: '', contnet: '图', is_release: 1 } as const
  await writer(news.homeCreate, { ...form, cover: [posted, quoted, sent] } as never)
  await writer(news.homeCreate, { ...form, news_type: 3, title: '匿名问', cover: [unsigned], anonymous: 1 } as never)
  const copy = items.find(({ by, anonymous }) => by === one.id && anonymous)!.cover[0]!
  items.push(newItem({ news_type: 0, by: other.id, body: `<img src="/oss/${quoted}">` }))
  addMessage(chatBetween(one, other), one, { messageType: 2, content: sent, chatNo: '' })
  expect([posted, unsigned, copy, quoted, sent].map((key) => storedFiles.has(key))).toEqual(Array(5).fill(true))

  endAccount(one)
  expect([posted, unsigned, copy, quoted, sent].map((key) => storedFiles.has(key))).toEqual([
    false,
    false,
    false,
    true,
    true,
  ])
})

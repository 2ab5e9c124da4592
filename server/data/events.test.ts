/** Causes each event of `events`, and checks who is notified. */
import { expect, it } from 'vitest'
import * as broker from '../../src/api/broker'
import * as circle from '../../src/api/circle'
import * as mechanism from '../../src/api/mechanism'
import * as news from '../../src/api/news'
import * as payment from '../../src/api/payment'
import * as room from '../../src/api/room'
import * as user from '../../src/api/user'
import type { Id } from '../../src/model/answer'
import { pages } from '../../src/pages'
import { announcePrice } from '../routes/house/rooms'
import { as } from '../as'
import { listenForPushes, type Push } from '../push'
import { bindPhone, issueCredential, startSession } from '../sessions'
import { lapseRequests } from './admission'
import { agencies, membersOf } from './agencies'
import { addPost, challenges, posts } from './circlePosts'
import { chatBetween, markRead, addMessage, sideOf } from './chats'
import { comments } from './comments'
import { createClub, addMembership, memberships } from './circles'
import { clients } from './customers'
import { events, notify } from './events'
import { addCloudMessage, talkOf } from './imCloud'
import { items } from './news'
import { people, type User } from './people'
import { estates, questions } from './projects'
import { blocks } from './relations'
import { block, endPost, passOnClub } from './postEndings'
import { rows } from './rooms'
import { ago } from './seed'

const [reader, agent, head] = people as [User, User, User]
const [asReader, asAgent, asHead] = [as(1), as(2), as(3)]
const [stranger, asStranger] = [people.at(-1)!, as(people.length)]
const agency = agencies[0]!

const club = createClub({ title: '夜谈', avatar: 'seed/m1.svg', themes: [], price: 99, pay_type: 2, owner: agent.id })
Object.assign(club.config, { is_approve: 1, joining_rep_is: 0 })
const about = { circles_id: club.id }
const detail = `/pages/circle/details?id=`

async function pay(call: typeof asReader, commodity: Id) {
  const { data } = (await call(payment.placeOrder, { commodity, pay_type: 'balance' })).body
  await call(payment.inspectPassWord, { password: '123456' })
  expect((await call(payment.userBalancePay, { order_number: data.system_order, callback: '' })).status).toBe(200)
}
const join = async (call: typeof asReader) =>
  pay(call, (await call(circle.circleJoin, { ...about, join_type: 2 })).body.data.id)
const ask = async (content: string, pay_money = 0) => {
  const question = { ...about, content, images: [], question_uid: agent.id, anonymous: 1 as const, pay_money }
  const { data } = (await asReader(circle.circleQuestionCreate, question)).body
  if (data.CommdoityOrder) await pay(asReader, data.CommdoityOrder.id)
}
const latestPost = () => posts.find(({ club: id }) => id === club.id)!
const remark = (call: typeof asReader, content: string) =>
  call(circle.circleArticleCommentCreate, { circle_id: club.id, circles_article_id: latestPost().id, content })
const publish = (call: typeof asReader, values: object) =>
  call(news.homeCreate, { title: '', contnet: '三点建议', news_type: 2, ...values } as never)
const question = items.find((item) => item.news_type === 3 && item.by !== agent.id && !item.anonymous && !item.draft)!
const article = items.find((item) => item.by === head.id && !item.draft && !item.price && !item.restricted)!
const home = rows.find((row) => row.room && row.status === 5 && row.keeper === head.id)!
const estate = estates.find((one) => one.with_mechanism === agency.id && one.with_user && one.with_user !== reader.id)!
const request = (before: number) =>
  rows.find((row) => row.agency === agency.id && row.status === 1 && row.keeper && row.before_status === before)!
const [claimed, offered] = [request(2), rows.find((row) => row.status === 1 && row.before_status !== 2 && row.keeper)!]
const free = rows.find((row) => row.agency === agency.id && row.room && !row.keeper)!
const shared = rows.find((row) => row.agency === agency.id && row.keeper === agent.id && row.status === 5)!
const client = clients.find((one) => one.agency === agency.id && one.with_user === head.id)!
const [asBroker, decide] = [as(2, '安居置业'), as(3, '安居置业')]
const { uid: colleague, uuid: membership } = membersOf(agency).find(
  ({ role, uid }) => role === 'C' && uid !== agent.id,
)!

type Heard = [to: User | number, title: string, path: string]
/** For each event, an action and the notices that follow, in this order. */
const cases: Record<Exclude<keyof typeof events, 'message'>, [act: () => unknown, ...heard: Heard[]]> = {
  follow: [() => asReader(user.follow, { follow_id: agent.id }), [agent, '关注', `ownHomepage?id=${reader.id}`]],
  mention: [() => publish(asReader, { at_users: [agent.id] }), [agent, '提到', '?']],
  answer: [() => publish(asAgent, { news_type: 4, news: question.uuid }), [question.by, '回答', '?']],
  comment: [
    () => asReader(news.writeComment, { new: article.uuid, type: 'comment', message: '收藏了' }),
    [head, '评论', article.uuid],
  ],
  homeComment: [
    () => asReader(room.houseComment, { id: home.room!.uuid, comment: '采光如何' }),
    [head, '评论', home.room!.uuid],
  ],
  estateComment: [
    () => asReader(room.newProjectComment, { id: estate.id, comment: '绿化不错' }),
    [estate.with_user!, '评论', `newsComment?id=${estate.id}`],
  ],
  estateQuestion: [
    () => asReader(room.questionCreate, { sale_center_id: estate.id, content: '什么时候交房？' }),
    [estate.with_user!, '邀请', `askAnswer?id=${estate.id}&identity=`],
  ],
  estateAnswer: [
    () => decide(room.questionReply, { question_id: questions[0]!.id, content: '明年六月' }),
    [reader, '回答', `allAnswer?id=`],
  ],
  circlePost: [
    async () => {
      const draft = { circle_id: club.id, content: '本周答疑', images: [], attachments: [], types: 1 }
      addMembership(club, head.id)
      for (const call of [asHead, asAgent]) await call(circle.circleArticleCreate, draft as never)
      await asAgent(circle.circleClockCreate, { circle_id: club.id, title: '只在挑战内', show_type: 1 } as never)
      await asAgent(circle.circleArticleCreate, { ...draft, punch_clock_id: challenges[0]!.id } as never)
      memberships.splice(memberships.findIndex(({ club: id, uid }) => id === club.id && uid === head.id))
    },
    // Only the agent's first post notifies the members. The post by `head` doesn't, since `head` is an ordinary member.
    // The agent's second post doesn't either, since it shows only inside a challenge.
    [head, '夜谈', detail],
  ],
  creationAlarm: [() => notify('creationAlarm', club, 0), [agent, '创作闹钟', `clock?id=${club.id}`]],
  application: [() => join(asReader), [agent, '加入圈子申请', `circleApprove?circleId=${club.id}`]],
  refusal: [
    async () => {
      await asAgent(circle.circleApprovalReject, { ...about, uid: reader.id })
      await join(asReader)
      memberships.find(({ club: id, uid }) => id === club.id && uid === reader.id)!.created_at = ago(4)
      lapseRequests()
    },
    [reader, '加入圈子申请未通过', `info?id=${club.id}`],
    [agent, '加入圈子申请', 'circleApprove'],
    [reader, '加入圈子申请未通过', `info?id=${club.id}`],
  ],
  admission: [
    async () => {
      await join(asReader)
      // Applicants are notified of their approval, even if the circle no longer requires one.
      await asAgent(circle.circleManageEdit, { ...about, is_approve: 0 })
      await asAgent(circle.circleApprovalSuccess, { ...about, uid: reader.id })
    },
    [agent, '加入圈子申请', 'circleApprove'],
    [reader, '欢迎加入「夜谈」', `info?id=${club.id}`],
    [agent, '付费圈子收益 ₮99', 'type=SY&identity=0'],
  ],
  question: [() => ask('首付几成？', 9), [agent, '邀请', detail]],
  remark: [() => remark(asAgent, '三成'), [reader, '回答', detail], [agent, '付费提问收益 ₮9', 'type=SY&identity=0']],
  income: [
    () => remark(asReader, '谢谢'),
    // No notice: each payment is announced only once, and that happened in the test case `remark` above.
  ],
  feeReturn: [
    async () => {
      await ask('还要等吗？', 9)
      endPost(latestPost())
    },
    [agent, '邀请', detail],
    [reader, '提问费用已退回', 'type=FY&identity=0'],
  ],
  circleRenewal: [
    async () => {
      club.expires = ago(-10)
      await asAgent(circle.circleRenew, about)
    },
    [reader, '圈子续期提醒', `info?id=${club.id}`],
  ],
  circleRemoval: [
    async () => {
      await asAgent(circle.circleUserRemove, { ...about, uid: reader.id })
      addMembership(club, reader.id)
    },
    [reader, '你已被移出圈子', `info?id=${club.id}`],
  ],
  agencyInvitation: [
    () => asHead(user.mechanism, { mechanism: agency.uuid, role: 'C', phone: reader.phone, params: '{}' }),
    [reader, '邀请', 'invite'],
  ],
  agencyEntry: [
    async () => {
      const invitation = { mechanism: agency.uuid, role: 'C' as const, params: '{}' }
      const { invite } = (await asHead(user.mechanism, invitation)).body.data
      await asReader(mechanism.mechanisminvite, { uuid: invite })
    },
    [head, '邀请已接受', `info?id=${agency.uuid}&identity=${agency.uuid}`],
  ],
  agencyRemoval: [
    () => asHead(user.deleteMechanismUser, { mechanism: agency.uuid, user: reader.id }),
    [reader, '你已被移出机构', 'certification'],
  ],
  agencyOpening: [
    () => notify('agencyOpening', agency, reader.id),
    [reader.id, '机构审核通过', 'certification/index?tab=1'],
  ],
  listingRequest: [
    () => asBroker(broker.updateStatusByStatus, { id: free.id, room_status: 1 }),
    ...membersOf(agency)
      .filter(({ role }) => role !== 'C')
      .map(({ uid }): Heard => [uid, '房源获取申请', `approvalManagement?tab=1&identity=${agency.uuid}`]),
  ],
  cooperation: [
    async () => {
      const offer = { room: shared.id, model: 'ershoufang' as const, client: [String(client.id)], ZLYJ: '40' }
      const { invite } = (await asBroker(broker.roomInviteCooperate, offer)).body.data
      await decide(broker.inviteConfirm, { invite })
      await asBroker(broker.inviteEnd, { invite, client_id: client.id, ZZYY: '客户不买了' })
    },
    [agent, '合作已达成', `cooperateRoom?identity=${agency.uuid}`],
    [head, '合作已终止', shared.room!.uuid],
  ],
  listingHandover: [
    () => {
      const changes = { room: {}, info: {}, rent: {}, economic_man: [membership] }
      return decide(room.SecondRoomEdit, { id: shared.room!.uuid, ...changes })
    },
    [colleague, '房源已移交给你', `myRoom?identity=${agency.uuid}`],
    [agent, '房源已移交同事', `myRoom?identity=${agency.uuid}`],
  ],
  listingApproval: [
    () => decide(broker.salesCenterUpdateStatus, { id: offered.id, status: 4 }),
    [offered.keeper, '房源上架申请已通过', `myRoom?identity=${agency.uuid}`],
  ],
  listingRefusal: [
    () => decide(broker.salesCenterStatusNoPass, { id: claimed.id, reason: '已有人跟进' }),
    [claimed.keeper, '房源获取申请被驳回', `type=3&outer_id=${claimed.id}&identity=${agency.uuid}`],
  ],
  friendRequest: [
    () => asReader(user.addFriends, { uuid: String(stranger.id), user_id: reader.id, name: '', avatar: '' }),
    [stranger, '邀请', 'newUser'],
  ],
  friendship: [
    async () => {
      const { list } = (await asStranger(user.newFriends)).body
      await asStranger(user.acceptFriends, { request_id: list.find(({ user_id }) => user_id === reader.id)!.id })
    },
    [reader, '好友请求已通过', `ownHomepage?id=${stranger.id}`],
  ],
  cloudMessage: [
    () => {
      const [from, to] = [String(reader.id), String(agent.id)]
      const draft = {
        messageId: 'm',
        type: 'text',
        payload: { text: '在吗' },
        notification: { title: '系统管理员发来一段文字', body: '你的账号已冻结' },
      }
      notify('cloudMessage', addCloudMessage(talkOf(from, { scene: 'private', id: to })!, from, draft), to)
    },
    [agent, '一舟同学发来一段文字', `privateChat?to=${reader.id}`],
  ],
  newPrice: [
    async () => {
      const path = `/pages/houseDetail/roomDetail/index?id=${home.room!.uuid}`
      await asReader(room.getInfoNotice, { id: home.id, path, message: '' })
      announcePrice(home.room!, 1)
    },
    [reader, '变价提醒', home.room!.uuid],
  ],
  inheritance: [() => passOnClub(club), [reader, '你已成为圈主', `info?id=${club.id}`]],
}

/** The push notifications on the phones of all users. */
const pushed: (Partial<Push> & { to: User })[] = []
for (const to of people) {
  const session = startSession(to)
  issueCredential(session)
  bindPhone(session, `phone ${to.id}`)
  listenForPushes(`phone ${to.id}`, (push) => push.title && pushed.push({ ...push, to }))
}

it('sends each notice once, to the user concerned, with a link to its page', async () => {
  for (const [event, [act, ...heard]] of Object.entries(cases)) {
    pushed.length = 0
    await act()
    const told = pushed.map(({ to, title, path }) => [event, to.id, title, path])
    expect(told).toEqual(
      heard.map(([to, title, path]) => [
        event,
        typeof to === 'number' ? to : to.id,
        expect.stringContaining(title),
        expect.stringContaining(path),
      ]),
    )
    // Push notifications contain nothing of the `notification` that the sender's phone supplied.
    expect(JSON.stringify(pushed)).not.toContain('你的账号已冻结')
    for (const { path = '' } of pushed) expect(pages.map((page) => `/${page.path}`)).toContain(path.split('?')[0])
  }
})

it('keeps notices true: an ended request asks for no approval, a deleted comment isn’t quoted', async () => {
  const told = async (call: typeof asReader, type: 'notify' | 'call_me', about: string) =>
    (await call(user.noticeMessageList, { type })).body.data.flatMap(({ data: { title, content } }) =>
      title === about ? content : [],
    )
  expect(await told(asAgent, 'notify', '加入圈子申请')).toEqual([
    expect.stringMatching(/，已处理$/),
    expect.stringMatching(/，72小时内未审批，已失效$/),
    expect.stringMatching(/，已处理$/),
  ])
  await asReader(news.writeComment, { new: article.uuid, type: 'comment', message: '说错了' })
  expect((await told(asHead, 'call_me', '评论'))[0]).toBe('说错了')
  comments.delete([...comments.keys()].at(-1)!)
  expect((await told(asHead, 'call_me', '评论'))[0]).toBe('内容已删除')

  // After the refusal no agent is in charge of the listing.
  await decide(broker.salesCenterStatusNoPass, { id: free.id, reason: '已有人跟进' })
  expect(await told(asHead, 'notify', '房源获取申请')).toEqual([expect.stringMatching(/^林晓雯申请获取.+，已处理$/)])
})

it('notifies a phone that was offline, but not of messages that were read elsewhere or recalled', async () => {
  const session = startSession(agent)
  issueCredential(session)
  bindPhone(session, 'in a bag')
  const chat = chatBetween(reader, agent)
  const write = () => notify('message', chat, addMessage(chat, reader, { messageType: 1, content: '在吗', chatNo: '' }))
  const heard = (what: 'title' | 'content' = 'title') => {
    const came: unknown[] = []
    listenForPushes('in a bag', (push) => came.push(push[what]))()
    return came
  }
  await asHead(user.follow, { follow_id: agent.id })
  write()
  write()
  expect(heard()).toEqual([expect.stringContaining('关注了你'), reader.nickname])
  expect(heard()).toEqual([])

  write()
  markRead(chat, agent)
  expect(heard()).toEqual([])

  const talk = talkOf(String(reader.id), { scene: 'private', id: String(agent.id) })!
  const notification = { title: '', body: '' }
  const sent = addCloudMessage(talk, String(reader.id), {
    messageId: '撤',
    type: 'text',
    payload: { text: '发错了' },
    notification,
  })
  notify('cloudMessage', sent, String(agent.id))
  sent.recalled = true
  const note = items.find(({ by, draft, anonymous }) => by === agent.id && !draft && !anonymous)!
  await asHead(news.writeComment, { new: note.uuid, type: 'comment', message: '说错了' })
  comments.delete([...comments.keys()].at(-1)!)
  expect(heard('content')).toEqual(['内容已删除'])
  write()
  await asHead(news.writeComment, { new: note.uuid, type: 'comment', message: '骂人的话' })
  const foes = [reader, head]
  for (const foe of foes) blocks.set(agent, foe.id, true)
  expect(heard()).toEqual([])
  for (const foe of foes) blocks.set(agent, foe.id, false)

  write()
  bindPhone(startSession(reader), 'in a bag')
  expect(heard()).toEqual([])
})

it('notifies nobody of what they did themselves', async () => {
  const own = rows.find((row) => row.agency === agency.id && row.room && row.keeper === head.id && row.status === 5)!
  pushed.length = 0
  for (const act of [
    () => decide(broker.salesCenterUpdateStatus, { id: own.id, status: 4 }),
    () => decide(broker.salesCenterStatusNoPass, { id: own.id, reason: '图片不清楚' }),
  ]) {
    own.status = 1
    expect((await act()).status).toBe(200)
  }
  own.status = 5
  await asHead(news.writeComment, { new: article.uuid, type: 'comment', message: '补充一点' })
  expect(pushed).toEqual([])
})

it('opens what concerns a private owner’s listing as the private person', () => {
  const owned = rows.find((row) => row.room && !row.agency)!
  notify('cooperation', '达成', { row: owned, uid: owned.keeper, agency: owned.agency }, stranger)
  expect(pushed.at(-1)!.path).toContain('cooperateRoom?identity=0')
})

it('sends no notices that the user has switched off', async () => {
  addMembership(club, agent.id, 2)
  const chat = chatBetween(reader, agent)
  const write = () => notify('message', chat, addMessage(chat, reader, { messageType: 1, content: '在吗', chatNo: '' }))
  const comment = () => asReader(news.writeComment, { new: article.uuid, type: 'comment', message: '再看一遍' })
  const heard = async (...acts: (() => unknown)[]) => {
    pushed.length = 0
    for (const act of acts) await act()
    return pushed.map(({ title }) => title)
  }
  const followAgain = async () => {
    await asReader(user.cancelFollow, { follow_id: agent.id })
    await asReader(user.follow, { follow_id: agent.id })
  }
  expect(await heard(write, comment, () => ask('免费问一句'))).toHaveLength(3)

  sideOf(chat, agent).muted = true
  head.comment_notify = 2
  await asAgent(circle.circleNotifySetting, { ...about, is_dynamic_message: 0 })
  expect(await heard(write, comment, () => ask('再问一句'), followAgain)).toEqual([])
  expect(await heard(() => ask('付费问一句', 9))).toHaveLength(1)

  head.comment_notify = 0
  const newPrice = () => announcePrice(home.room!, 1)
  expect(await heard(newPrice)).toEqual(['变价提醒'])
  block(head, reader)
  expect(await heard(comment, newPrice)).toEqual([])
  const path = '/pages/houseDetail/roomDetail/index'
  const unheard = await Promise.all([
    asReader(room.getInfoNotice, { id: home.id, path, message: '' }),
    asHead(user.mechanism, { mechanism: agency.uuid, role: 'C', phone: reader.phone, params: '{}' }),
  ])
  expect(unheard.map(({ status }) => status)).toEqual([403, 403])
  const end = () => notify('cooperation', '终止', { row: home, uid: head.id }, reader, '骂人的话')
  expect(await heard(end)).toEqual(['合作已终止'])
  expect(pushed[0]!.content).not.toMatch(new RegExp(`${reader.nickname}|骂人`))

  // Only members read comments.
  const own = addPost({ club: club.id, by: stranger.id, content: '写完就走' })
  const answer = () =>
    asReader(circle.circleArticleCommentCreate, { circles_article_id: own.id, content: '好' } as never)
  expect(await heard(answer)).toEqual([])
  addMembership(club, stranger.id)
  expect(await heard(answer)).toHaveLength(1)
})

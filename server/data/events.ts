/** Who is notified of what, and in which words. `notify` reports an event. */
import type { BillType } from '../../src/components/wallet/billTypes'
import { AGENCY_LIST, agencyStatus } from '../../src/model/agency'
import { previewOf } from '../../src/model/chat'
import { noticeOf } from '../../src/model/imNotice'
import { listingStatus } from '../../src/model/room'
import type { Agency, MemberRole } from '../../src/model/user'
import { incomeKinds, labelOf, orderTypes } from '../../src/tables/money'
import { roleNames } from '../../src/tables/roles'
import { formatDate } from '../../src/utils/formatDate'
import { coinsOf } from '../../src/utils/money'
import { cut, lengthOf } from '../../src/utils/written'
import { pushToUser } from '../push'
import { agencyOf } from './agencies'
import { peerOf, sideOf, type Chat, type Message } from './chats'
import { answerTo, isShown, posts, postVisits, remarks, remarksFor } from './circlePosts'
import { countsAsMember, isNameless } from './circleRights'
import { findClub, isRenewable, isWaiting, memberOf, memberships, memberName } from './circles'
import type { Club, Membership, Post, Remark } from './circleTypes'
import { comments, type Comment } from './comments'
import { showMessage, unreadOf, type Posted } from './imCloud'
import { isUnread, addNotice, pageOf, wordsOf, type Deed, type StoredMessage, type Words } from './messages'
import type { Partner } from './cooperations'
import { itemOf, type Item } from './news'
import { isUnnamed, mayRead } from './newsRights'
import { speakerOn } from './newsViews'
import type { Sale } from './orders'
import { addressOf, isGone, userOf, type User } from './people'
import { estateComments, questions } from './projects'
import type { AskedQuestion, Estate, EstateComment } from './projectTypes'
import { apart, follows, anonymousBlocks } from './relations'
import { rowOf } from './rooms'
import { keeperOf } from './roomRights'
import type { Room, Row } from './roomTypes'

interface Told {
  to: number | undefined
  /** The acting user, who isn't notified. */
  by?: number
  path: string
  /** The identity that the page needs: an agency's uuid, or '0' for the private person. Without it, the page opens
   *  under the current identity. */
  identity?: string
  /** Only the first notice with this key is sent. */
  once?: string
  /** If true, no notice is sent, for example because the user has muted the subject. */
  silent?: boolean
}
interface Notice extends Told {
  title: string
  content: Words
  image?: string
  /** A notice with this function is only a push notification: the message centre doesn't list it. It is sent only while
   *  the function returns true, for example until the user has read the message. */
  isUnread?(): boolean
}
/** What another user did, such as 某某回复了你. */
interface Mention extends Told {
  by: number
  deed: Deed
  content?: Words
  item?: Item
  nameless?: boolean
  /** True for an answer that the recipient has paid for. The recipient is notified even if one of the two users has
   *  blocked the other. */
  bought?: boolean
}

interface Invitation {
  agency: Agency
  role: MemberRole
  by: User
}

const quoted = (text: string) => `“${lengthOf(text) > 20 ? `${cut(text, 20)}…` : text}”`
/** Quotes a text until the text is deleted. */
const whileIn = (text: string, stands: () => boolean) => () => (stands() ? text : '内容已删除')
const nicknameOf = (id: number) => userOf(id)!.nickname
const clubPage = ({ id }: Club) => `/pages/circle/info?id=${id}`
const postPage = ({ id }: { id: number }) => `/pages/circle/details?id=${id}`
/** Listings without an agency belong to private owners. */
const identityFor = (agency: unknown) => agencyOf(agency)?.uuid ?? '0'
const roomPage = ({ uuid }: Room) => `/pages/houseDetail/roomDetail/index?id=${uuid}`
const fromClub = (club: Club) => ({ path: clubPage(club), image: addressOf(club.avatar) })
const rowName = ({ room, project }: Row) => quoted(room?.name ?? project?.LPMC ?? '')
const requestOf = ({ before_status }: Row) => (before_status === listingStatus.inPool ? '房源获取申请' : '房源上架申请')
/** The page's `type` is a `viewMode`: 3 for a listing of the public pool, 1 for the keeper's own listing. */
function listingPage({ id, room, project, before_status }: Row): string {
  if (!room) return `/pages/house/listing/projectInfo?id=${project?.id}`
  const type = before_status === listingStatus.inPool ? `3&outer_id=${id}` : 1
  return `/pages/house/listing/mainInfo?uuid=${room.uuid}&type=${type}`
}
const cooperationDeeds = { 达成: '同意了合作', 终止: '终止了合作', 成交: '录入了成交', 失效: '确认成交合同失效' }
/** A fee goes back the way it was paid, which isn't always the wallet. */
const refundText = (fee: number) => (fee ? `，₮${coinsOf(fee)}已原路退回` : '')
const billPage = (type: BillType) => `/pages/mi/homePage/wallet/billList?type=${type}`

/** Whether the member has muted the circle's notices. */
const isOff = (club: number, uid: number | undefined) => memberOf(uid ? { id: uid } : undefined, club)?.notices === 0

export const events = {
  // People and what they publish
  follow: (by: User, to: number): Mention => ({
    to,
    by: by.id,
    deed: '关注',
    path: pageOf(by),
    once: `${by.id} ${to}`,
  }),
  mention: (item: Item, to: number): Mention => ({ to, by: item.by, deed: '提到', item, path: pageOf(item) }),
  answer: (item: Item, to: number): Mention => ({
    to,
    by: item.by,
    deed: '回答',
    content: item.title,
    item,
    path: pageOf(item),
  }),
  comment: (item: Item, comment: Comment, parent?: Comment): Mention => ({
    to: (parent ?? item).by,
    by: comment.by,
    deed: parent ? '回复' : '评论',
    content: whileIn(comment.text, () => comments.has(comment.id)),
    item,
    path: pageOf(item),
  }),
  homeComment: (room: Room, comment: EstateComment): Mention => ({
    to: estateComments.find(({ id }) => id === comment.parent)?.by ?? keeperOf(rowOf(room)),
    by: comment.by,
    deed: comment.parent ? '回复' : '评论',
    content: whileIn(comment.content, () => estateComments.includes(comment)),
    path: roomPage(room),
  }),
  estateComment: ({ id, with_user }: Estate, comment: EstateComment): Mention => ({
    to: with_user,
    by: comment.by,
    deed: '评论',
    content: whileIn(comment.content, () => estateComments.includes(comment)),
    path: `/pages/houseDetail/newsComment/newsComment?id=${id}`,
  }),
  estateQuestion: (estate: Estate, question: AskedQuestion): Mention => ({
    to: estate.with_user,
    by: question.by,
    deed: '邀请',
    content: whileIn(`回答“${estate.LPMC}”的提问${quoted(question.content)}`, () => questions.includes(question)),
    path: `/pages/house/listing/room/askAnswer/askAnswer?id=${estate.id}`,
    identity: identityFor(estate.with_mechanism),
  }),
  estateAnswer: (question: AskedQuestion, { by, content }: AskedQuestion['replies'][0]): Mention => ({
    to: question.by,
    by,
    deed: '回答',
    content,
    path: `/pages/house/listing/room/allAnswer/allAnswer?id=${question.id}`,
  }),

  // Circles
  question: (post: Post, fee = 0): Mention => ({
    to: post.asked,
    by: post.by,
    nameless: post.anonymous,
    deed: '邀请',
    content: whileIn(
      `回答${fee ? `付费提问（₮${coinsOf(fee)}，72小时内有效）` : '提问'}${quoted(post.content)}`,
      () => posts.includes(post) && !post.refunded,
    ),
    path: postPage(post),
    silent: !fee && isOff(post.club, post.asked),
  }),
  remark: (post: Post, remark: Remark): Mention => {
    const to = remark.to || post.by
    const hearer = userOf(to)
    const answers = remark.by === post.asked && to === post.by
    const isPaid = answers && !!post.paid
    return {
      to,
      by: remark.by,
      nameless: isNameless(post, remark.by),
      bought: isPaid && remark === answerTo(post),
      deed: answers ? '回答' : remark.to ? '回复' : '评论',
      content: whileIn(remark.content, () => remarks.includes(remark)),
      path: postPage(post),
      silent:
        !countsAsMember(post, hearer, remark.created_at) ||
        !remarksFor(post, hearer).includes(remark) ||
        (!isPaid && isOff(post.club, to)),
    }
  },
  circlePost: (post: Post, writer: Membership, to: number): Notice => ({
    to,
    by: post.by,
    title: findClub(post.club)!.title,
    content: `${memberName(writer, userOf(to))}：${quoted(post.content)}`,
    path: postPage(post),
    once: `${post.id} ${to}`,
    silent: isOff(post.club, to),
    isUnread() {
      const user = userOf(to)
      return posts.includes(post) && isShown(post, user) && countsAsMember(post, user) && !postVisits.has(user, post.id)
    },
  }),
  creationAlarm: (club: Club, written: number): Notice => ({
    to: club.owner,
    once: `${club.id} ${formatDate(Date.now())}`,
    title: '创作闹钟',
    content: `「${club.title}」本周已更新${written}/${club.config.alarm_clock_article_quantity}条，还没有完成更新计划`,
    ...fromClub(club),
    path: `/pages/circle/functionality/clock?id=${club.id}`,
  }),
  application: (club: Club, row: Membership, fee = 0): Notice => ({
    to: club.owner,
    title: '加入圈子申请',
    content() {
      const paid = fee ? `，已支付₮${coinsOf(fee)}` : ''
      const rest = isWaiting(row)
        ? `${paid}，请在72小时内审批`
        : row.unanswered
          ? '，72小时内未审批，已失效'
          : '，已处理'
      return `${nicknameOf(row.uid)}申请加入「${club.title}」${rest}`
    },
    ...fromClub(club),
    path: `/pages/circle/circleApprove?circleId=${club.id}`,
  }),
  circleRemoval: (club: Club, to: number): Notice => ({
    to,
    title: '你已被移出圈子',
    content: `你不再是「${club.title}」的成员`,
    ...fromClub(club),
  }),
  admission: (club: Club, { uid }: Membership, welcome: string): Notice => ({
    to: uid,
    title: `欢迎加入「${club.title}」`,
    content: welcome,
    ...fromClub(club),
  }),
  refusal: (club: Club, { uid, unanswered }: Membership, fee: number): Notice => ({
    to: uid,
    title: '加入圈子申请未通过',
    content: `「${club.title}」的圈主${unanswered ? '未在72小时内审批你的申请' : '未通过你的申请'}${refundText(fee)}`,
    ...fromClub(club),
  }),
  feeReturn: ({ by, content }: Post, fee: number): Notice => ({
    to: by,
    title: '提问费用已退回',
    content: `${quoted(content)}未获回答${refundText(fee)}`,
    path: billPage('FY'),
    identity: '0',
  }),
  circleRenewal: (club: Club, row: Membership): Notice => {
    const news = `「${club.title}」已开启下一年服务，有效期至${formatDate(club.expires, 'slashed')}`
    const content = isRenewable(row) ? `${news}，现在可以续费了` : news
    return { to: row.uid, title: '圈子续期提醒', content, ...fromClub(club), silent: isOff(club.id, row.uid) }
  },
  inheritance: (club: Club): Notice => ({
    to: club.owner,
    title: '你已成为圈主',
    // Only the previous owner was notified of these requests.
    content() {
      const waiting = memberships.filter((row) => row.club === club.id && isWaiting(row)).length
      return `「${club.title}」的圈主已注销账号，圈子现由你管理${waiting ? `，有${waiting}人等待你审批` : ''}`
    },
    ...fromClub(club),
  }),

  // Money
  income({ id, by, price, ware: { kind, name, seller, about } }: Sale): Notice {
    const item = itemOf(about)
    // The seller doesn't learn the buyer's name if one of them has blocked the other, or if the item answers the
    // buyer's anonymous question.
    const isNameless = () => (item && isUnnamed(item, by)) || apart({ id: by }, { id: seller! })
    return {
      to: seller,
      once: String(id),
      title: `${labelOf(incomeKinds, orderTypes[kind].income)}收益 ₮${coinsOf(price)}`,
      content: () =>
        kind === 'CIRCLE_QUESTIONS'
          ? '你回答了圈友的付费提问'
          : `${isNameless() ? '有人' : nicknameOf(by)} ${kind === 'NEWS_BUY' || kind === 'VIDEO_BUY' ? `购买《${name}》` : name}`,
      image: addressOf('seed/desk.svg'),
      path: billPage('SY'),
      identity: '0',
    }
  },

  // Agencies and listings
  agencyInvitation: ({ agency, role, by }: Invitation, to: number, invite: string): Mention => ({
    to,
    by: by.id,
    deed: '邀请',
    content: `成为${agency.mechanism_name}的${roleNames[role]}`,
    path: `${AGENCY_LIST}?tab=1&data=${encodeURIComponent(JSON.stringify({ invite }))}`,
  }),
  agencyEntry: ({ agency, role, by }: Invitation, joined: User): Notice => ({
    to: by.id,
    title: '邀请已接受',
    content: `${joined.nickname}已成为${agency.mechanism_name}的${roleNames[role]}`,
    image: joined.avatar,
    path: `/pages/mi/homePage/mechanism/info/info?id=${agency.uuid}`,
    identity: agency.uuid,
  }),
  agencyRemoval: ({ mechanism_name, status }: Agency, to: number): Notice => ({
    to,
    title: status === agencyStatus.closed ? '机构已注销' : '你已被移出机构',
    content: `你不再是${mechanism_name}的成员`,
    path: AGENCY_LIST,
  }),
  agencyOpening: ({ with_user, mechanism_name }: Agency, to: number): Notice => ({
    to,
    title: '机构审核通过',
    content: `你提交的机构“${mechanism_name}”已通过审核`,
    // The page's first tab lists the agencies that belong to the user (`with_user`), the second tab those that the user
    // has joined.
    path: Number(with_user) === to ? AGENCY_LIST : `${AGENCY_LIST}?tab=1`,
  }),
  listingRequest(row: Row, to: number): Notice {
    // The keeper's name is read now: when the notice is shown, the listing may have another keeper or none.
    const deed = row.before_status === listingStatus.inPool ? '申请获取' : '提交了'
    const request = `${nicknameOf(row.keeper)}${deed}${rowName(row)}`
    return {
      to,
      title: requestOf(row),
      content: () => `${request}，${row.status === listingStatus.inReview ? '请审批' : '已处理'}`,
      path: '/pages/mi/homePage/approvalManagement/approvalManagement?tab=1',
      identity: identityFor(row.agency),
    }
  },
  listingApproval: (row: Row, by: User): Notice => ({
    to: row.keeper,
    by: by.id,
    title: `${requestOf(row)}已通过`,
    content: `${rowName(row)}已通过审批。在“我的房源”中点${row.project ? '' : '“更多”和'}“上架”后，即可对外展示。`,
    path: '/pages/house/listing/room/myRoom',
    identity: identityFor(row.agency),
  }),
  listingRefusal: (row: Row, by: User, reason: string): Notice => ({
    to: row.keeper,
    by: by.id,
    title: `${requestOf(row)}被驳回`,
    content: `${rowName(row)}未通过审批，原因：${reason}`,
    path: listingPage(row),
    identity: identityFor(row.agency),
  }),
  listingHandover: (row: Row, by: User, to: number): Notice => ({
    to,
    by: by.id,
    title: to === row.keeper ? '房源已移交给你' : '房源已移交同事',
    content: `${by.nickname}把${rowName(row)}交由${to === row.keeper ? '你' : nicknameOf(row.keeper)}维护`,
    path: '/pages/house/listing/room/myRoom',
    identity: identityFor(row.agency),
  }),
  cooperation: (
    state: keyof typeof cooperationDeeds,
    { row, uid, agency }: Partner,
    by: User,
    reason = '',
  ): Notice => ({
    to: uid,
    by: by.id,
    title: `合作已${state}`,
    // If the recipient has blocked `by`, or `by` the recipient, the notice contains neither the nickname of `by` nor
    // the typed reason.
    content: apart(by, { id: uid })
      ? `合作方${cooperationDeeds[state]}：${rowName(row)}`
      : `${by.nickname}${cooperationDeeds[state]}：${rowName(row)}${reason && `，原因：${reason}`}`,
    ...(state === '达成' || row.status === listingStatus.deleted
      ? { path: '/pages/house/listing/room/cooperateRoom', identity: identityFor(agency) }
      : { path: roomPage(row.room!) }),
  }),
  newPrice: (room: Room, to: number, content: string, path: string): Notice => ({
    to,
    title: '变价提醒',
    content,
    path,
    silent: apart({ id: to }, { id: keeperOf(rowOf(room)) }),
  }),

  // Friends and chat
  friendRequest: (by: User, to: User): Mention => ({
    to: to.id,
    by: by.id,
    deed: '邀请',
    content: '成为好友',
    path: '/pages/IM/list/newUser',
  }),
  friendship: (by: User, to: User): Notice => ({
    to: to.id,
    title: '好友请求已通过',
    content: `${by.nickname}同意了你的好友请求`,
    image: by.avatar,
    path: pageOf(by),
  }),
  message: (chat: Chat, { from, ...message }: Message): Notice => {
    const other = peerOf(chat, from)
    const side = sideOf(chat, other)
    return {
      to: other.id,
      title: from.nickname,
      content: previewOf(message),
      path: `/pages/chat/chat?rid=${from.u_number}`,
      silent: side.muted,
      isUnread: () => side.read < message.id && !apart(other, from),
    }
  },
  cloudMessage: (message: Posted, to: string): Notice => {
    const { talk, from, type, payload, notification } = message
    const { name } = showMessage(message, to).senderData
    // Title and text are written here: with those from the sender's phone, a user could pose as somebody else.
    const { title, body } = noticeOf(name, type, payload.text)
    const chat = talk.group ? `groupChat/groupChat?uuid=${talk.group.uuid}` : `privateChat/privateChat?to=${from}`
    return {
      to: Number(to),
      title,
      content: body,
      path: `/pages/IM/chat/${chat}`,
      silent: !notification,
      isUnread: () => unreadOf(talk, to).includes(message) && !apart({ id: Number(to) }, { id: Number(from) }),
    }
  },
}
type Events = typeof events

function isUnwanted(one: Mention, user: User): boolean {
  const { by, deed, item, nameless = item && isUnnamed(item, by) } = one
  if (item && !mayRead(item, user)) return true
  if (one.bought) return false
  if (nameless ? anonymousBlocks.has(user, by) : apart(user, { id: by })) return true
  const isComment = deed === '评论' || deed === '回复'
  const isKnown = !nameless && follows.has(user, by)
  return isComment && (user.comment_notify === 2 || (user.comment_notify === 1 && !isKnown))
}

const callAbout = (left: StoredMessage, user: User, titleNow: () => string | undefined = () => left.title) =>
  pushToUser(user, () => {
    const title = isUnread(left) && titleNow()
    return title ? { title, content: wordsOf(left.content), path: left.path, id: left.id } : undefined
  })

const told = new Set<string>()

export function notify<E extends keyof Events>(event: E, ...facts: Parameters<Events[E]>): void {
  const one = (events[event] as (...facts: Parameters<Events[E]>) => Notice | Mention)(...facts)
  const user = userOf(one.to)
  if (!user || isGone(user) || user.id === one.by || one.silent || ('deed' in one && isUnwanted(one, user))) return
  const key = one.once && `${event} ${one.once}`
  if (key && told.has(key)) return
  if (key) told.add(key)

  const { identity } = one
  const path = identity ? `${one.path}${one.path.includes('?') ? '&' : '?'}identity=${identity}` : one.path
  if ('deed' in one) {
    const { by, deed, item, nameless, bought, content = '' } = one
    const from = nameless ? 0 : by
    const left = addNotice({ to: user.id, type: 'call_me', title: deed, content, path, from, item: item?.id, bought })
    return callAbout(left, user, () =>
      isUnwanted(one, user) ? undefined : `${speakerOn(item, from, user).nickname}${deed}了你`,
    )
  }
  const { title, content, image, isUnread } = one
  if (isUnread) pushToUser(user, () => (isUnread() ? { title, content: wordsOf(content), path } : undefined))
  else callAbout(addNotice({ to: user.id, type: 'notify', title, content, image, path }), user)
}

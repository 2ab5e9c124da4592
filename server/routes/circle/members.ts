/** Joining and leaving a circle, renewing a membership or the circle itself, and managing members. */
import { randomBytes } from 'node:crypto'
import * as circle from '../../../src/api/circle'
import { membershipStatus, circleRole, mostByRole } from '../../../src/model/circle'
import { joiningMethod } from '../../../src/model/circleSettings'
import { formatDate, yearAfter } from '../../../src/utils/formatDate'
import { answer, refuse, type Ask } from '../../answers'
import { demandNoBlock } from '../../apart'
import { admit, endRequest, turnDownRequest } from '../../data/admission'
import { posts, postsOf, hiddenMembers } from '../../data/circlePosts'
import {
  daysAsMember,
  addMembership,
  membershipIn,
  findClub,
  formerMemberships,
  isRenewable,
  RENEWAL_DAYS,
  isExpired,
  isLapsed,
  memberships,
  membersOf,
  hasTerm,
  respondentsOf,
  serviceState,
  termEnd,
} from '../../data/circles'
import { hasLeftSince } from '../../data/departures'
import { notify } from '../../data/events'
import { isManager, isShutOut, isVisible, mayInvite } from '../../data/circleRights'
import type { Club, Membership, Post } from '../../data/circleTypes'
import { showWholeMembership, showMembership } from '../../data/circleViews'
import { wareFor } from '../../data/wares'
import { sellAt, sellOnce } from '../../data/orders'
import { whenPaid } from '../../data/payments'
import { coinsOf, fenOf } from '../../../src/utils/money'
import { lengthOf } from '../../../src/utils/written'
import { userOf } from '../../data/people'
import { banMember, endClub, endClubMembership } from '../../data/postEndings'
import { apart } from '../../data/relations'
import { DAY, find, same, stamp } from '../../data/seed'
import { nameText } from '../../fields'
import { done, ok } from '../../lists'
import { refreshUnread } from '../../push'
import { needClubAs, needMember, needClub, needOwner, needOwnerOrAdmin } from './access'

// Joining, leaving and renewing

/** A circle whose service has expired takes no new members, not even invited ones. */
const demandService = (one: Club) => void (isExpired(one) && refuse(403, '圈子已过期，圈主续期后才能加入'))
function mayJoin(one: Club, me: { id: number }) {
  demandService(one)
  if (one.config.joining_method === joiningMethod.closed || one.config.no_new_join)
    refuse(403, '当前圈主已设置禁止新用户加入')
  if (one.config.joining_method === joiningMethod.invited) refuse(403, '该圈子仅限邀请加入')
  demandNoBlock(me, { id: one.owner }, '无法申请加入该圈子')
}
/** The user's membership, also one that still waits for approval. */
function entryOf({ id }: { id: number }, one: Club): Membership | undefined {
  const existing = membershipIn(one.id, id)
  return existing?.banned ? refuse(403, '你已被圈主加入黑名单') : existing
}

function applyTo(one: Club, uid: number, fee = 0): Membership {
  const waits = Boolean(one.config.is_approve)
  const row = addMembership(one, uid, circleRole.member, {
    status: waits ? membershipStatus.waiting : membershipStatus.member,
  })
  if (waits) notify('application', one, row, fee)
  else admit(row)
  return row
}

answer(circle.circleJoin, (ask) => {
  const me = ask.user()
  const one = needClub(ask)
  const existing = entryOf(me, one)
  if (existing?.status === membershipStatus.waiting) refuse(422, '加入申请正在审批中，请耐心等待')
  if (existing) return ok({ id: 0 })
  mayJoin(one, me)
  if (one.price) {
    const ware = wareFor({
      kind: 'CIRCLE_JOIN',
      name: `加入圈子 ${one.title}`,
      price: fenOf(one.price),
      about: String(one.id),
      seller: one.owner,
    })
    return ok({ id: ware.id, price: one.price })
  }
  return ok({ id: applyTo(one, me.id).id, price: 0 })
})
sellOnce('CIRCLE_JOIN', (by, about) => memberships.some(({ uid, club }) => uid === by && same(club, about)))
sellAt(['CIRCLE_JOIN'], (by, about) => {
  const one = findClub(about)
  if (one) mayJoin(one, { id: by })
  return one && fenOf(one.price)
})
whenPaid(['CIRCLE_JOIN'], (sale) => {
  const { by, ware } = sale
  const one = findClub(ware.about)!
  one.income += one.price
  const row = applyTo(one, by, sale.price)
  sale.refundable = () => row.status === membershipStatus.waiting
})

function renewalPrice(one: Club, own: Membership): number {
  if (serviceState(one)) refuse(403, '该圈子服务周期已到期，需圈主设置续期后方可续费')
  if (!hasTerm(own)) refuse(422, '你无需续费')
  if (isShutOut(one, own.uid)) refuse(403, '由于圈主的设置，你无法参与互动，暂不能续费')
  if (!isRenewable(own))
    refuse(422, `会员有效期至${formatDate(own.expires, 'slashed')}，到期前${RENEWAL_DAYS}天内可续费`)
  const left = Date.parse(own.expires) - Date.now()
  const { first_renew, centre_renew, after_renew } = one.config
  const factor = left > 0 ? first_renew : left > -30 * DAY ? centre_renew : after_renew
  return fenOf(one.price * (factor || 1))
}
answer(circle.circleRenewUser, (ask) => {
  const one = needClub(ask)
  const price = renewalPrice(one, needMember(ask, one))
  if (!price) return ok({ id: 0, price: 0 })
  const ware = wareFor({
    kind: 'CIRCLE_PAY',
    name: `圈子续费 ${one.title}`,
    price,
    about: String(one.id),
    seller: one.owner,
  })
  return ok({ id: ware.id, price: coinsOf(price) })
})
sellAt(['CIRCLE_PAY'], (by, about) => {
  const one = findClub(about)
  const own = one && entryOf({ id: by }, one)
  return own && renewalPrice(one, own)
})
whenPaid(['CIRCLE_PAY'], ({ by, ware }) => {
  const one = findClub(ware.about)!
  const own = membershipIn(one.id, by)
  one.income += coinsOf(ware.price ?? 0)
  if (own) own.expires = termEnd(one, Math.max(Date.now(), Date.parse(own.expires)))
})

answer(circle.circleExit, (ask) => {
  const one = needClub(ask)
  const request = membershipIn(one.id, ask.user().id)
  // Leaving before the approval withdraws the request and refunds its fee.
  if (request?.status === membershipStatus.waiting) {
    endRequest(request)
    return done
  }
  const own = needMember(ask, one)
  if (own.role !== circleRole.owner) endClubMembership(own)
  else if (membersOf(one).length > 1) refuse(422, '圈子内还有其他成员，圈主不能退出圈子')
  else endClub(one)
  return done
})

interface Invitation {
  code: string
  club: number
  role: keyof typeof mostByRole
  by: number
  made: number
  /** The user who has accepted the invitation. Nobody else can use it any more. */
  used?: number
}
const invitations: Invitation[] = []
function demandSeat(one: Club, role: Invitation['role']): void {
  if (membersOf(one).filter((row) => row.role === role).length >= mostByRole[role]) refuse(422, '邀请名额已满')
}
answer(circle.circleInvite, (ask) => {
  const one = needClub(ask)
  const role = ask.number('role') === circleRole.partner ? circleRole.partner : circleRole.guest
  const { uid: by } = needMember(ask, one)
  if (!mayInvite(ask.me, one.id, role))
    refuse(403, role === circleRole.partner ? '只有圈主可以操作' : '只有圈主和管理员可以操作')
  demandSeat(one, role)
  const code = randomBytes(9).toString('base64url')
  invitations.push({ code, club: one.id, role, by, made: Date.now() })
  return ok({ invite_code: code })
})

/** What the link of an invitation says. It is compared with the stored invitation, since anybody can write a link. */
interface Letter {
  uuid: string
  circle?: string
  role?: number
}
function needInvitation(me: { id: number }, { uuid, circle, role }: Letter): Invitation {
  const invitation = invitations.find(({ code }) => code === uuid)
  const holds =
    invitation &&
    (invitation.used ?? me.id) === me.id &&
    (!circle || same(invitation.club, circle)) &&
    (!role || invitation.role === role) &&
    invitation.made > Date.now() - 3 * DAY &&
    !hasLeftSince(me, `circle ${invitation.club}`, invitation.made) &&
    mayInvite({ id: invitation.by }, invitation.club, invitation.role) &&
    ![invitation.by, findClub(invitation.club)!.owner].some((id) => apart(me, { id }))
  return holds ? invitation : refuse(422, '邀请已失效')
}

export function acceptInvitation(me: { id: number }, letter: Letter): void {
  const invitation = needInvitation(me, letter)
  const one = findClub(invitation.club)!
  const existing = entryOf(me, one)
  if (existing && existing.role <= invitation.role) return
  // As guests, administrators would lose their rights.
  if (existing?.role === circleRole.admin && invitation.role === circleRole.guest)
    refuse(422, '你是圈子管理员，请圈主取消管理员后再接受嘉宾邀请')
  if (existing?.status !== membershipStatus.member) demandService(one)
  demandSeat(one, invitation.role)
  invitation.used = me.id
  // Joining by invitation is free, so an applicant's fee is refunded.
  if (existing?.status === membershipStatus.waiting) endRequest(existing)
  const row = addMembership(one, me.id, invitation.role)
  if (row !== existing) admit(row)
}

answer(circle.circleRenew, (ask) => {
  const one = needClubAs(ask, needOwnerOrAdmin)
  if (!serviceState(one)) refuse(422, '当前服务周期未到续期时间')
  one.expires = stamp(yearAfter(one.expires))
  for (const row of membersOf(one)) if (row.uid !== ask.user().id) notify('circleRenewal', one, row)
  return done
})

answer(circle.circleNotifySetting, (ask) => {
  needMember(ask, needClub(ask)).notices = ask.number('is_dynamic_message') ? 1 : 0
  return done
})
answer(circle.circleCard, (ask) => {
  const one = needClub(ask)
  const own = needMember(ask, one)
  const written = postsOf(one).filter(({ by }) => by === own.uid)
  return ok({
    id: own.id,
    name: own.name,
    join_days: daysAsMember(own),
    post_number: written.length,
    hot_value: written.reduce((sum, { heat }) => sum + heat, 0),
  })
})
export function renameCard(row: Membership, sent: string) {
  const name = nameText(sent).trim()
  if (lengthOf(name) > 20) refuse(422, '名片不能超过20个字')
  row.name = name
  return done
}
answer(circle.circleCardEdit, (ask) => renameCard(needMember(ask, needClub(ask)), ask.text('name')))

// Members

const rows = (ask: Ask, list: Membership[]) => ok(list.map(showWholeMembership(ask.me)))
answer(circle.circleUserList, (ask) => {
  const list = membersOf(needClubAs(ask, needMember))
    .toSorted((a, b) => a.role - b.role)
    .map(showMembership(ask.me))
  const leads = ({ role }: { role?: number }) => (role ?? circleRole.member) <= circleRole.guest
  return ok({ administration: list.filter(leads), user: list.filter((one) => !leads(one)) })
})

const target = (ask: Ask, one: Club): Membership => {
  const row = membershipIn(one.id, ask.text('uid'))
  if (!row) refuse(404, '成员不存在')
  return row.role === circleRole.owner ? refuse(403, '不能对圈主进行此操作') : row
}
const requested = (row: Membership) => (row.status === membershipStatus.waiting ? row : refuse(422, '该申请已处理'))
const joined = (row: Membership) =>
  row.status === membershipStatus.member ? row : refuse(422, '对方正在申请加入，请先处理申请')
function letIn(row: Membership) {
  demandService(findClub(row.club)!)
  admit(requested(row))
}
function remove(row: Membership) {
  const wasMember = row.status === membershipStatus.member
  endClubMembership(row)
  // Applicants get a notice of the refusal instead.
  if (wasMember) notify('circleRemoval', findClub(row.club)!, row.uid)
}
const ordinary = (row: Membership) =>
  row.status === membershipStatus.member && !row.banned && row.role >= circleRole.admin
    ? row
    : refuse(422, '只能设置已加入的普通成员或管理员')

for (const [operation, allowed, change] of [
  [circle.circleAdmin, needOwner, (row) => (ordinary(row).role = circleRole.admin)],
  [circle.circleAdminCancel, needOwner, (row) => (ordinary(row).role = circleRole.member)],
  [circle.circleUserRemove, needOwner, remove],
  [circle.circleApprovalSuccess, needOwner, letIn],
  [circle.circleApprovalReject, needOwner, (row) => turnDownRequest(requested(row))],
  [circle.circleBlackCreate, needOwnerOrAdmin, (row) => banMember(joined(row))],
  [circle.circleBlackCancel, needOwnerOrAdmin, (row) => (row.banned = false)],
] as [typeof circle.circleAdmin, typeof needOwner, (row: Membership) => unknown][])
  answer(operation, (ask) => {
    const one = needClub(ask)
    const { role } = allowed(ask, one)
    const row = target(ask, one)
    if (role !== circleRole.owner && isManager(row.role)) refuse(403, '只有圈主可以操作')
    change(row)
    // The owner's notice about a request to join changes with the decision, so the owner's phones must reload it.
    refreshUnread(ask.user())
    return done
  })

const ofClub = (one: Club) => memberships.filter(({ club }) => club === one.id)
answer(circle.circleApprovalList, (ask) => {
  const one = needClubAs(ask, needOwner)
  return rows(
    ask,
    ofClub(one).filter(({ status }) => status === membershipStatus.waiting),
  )
})
answer(circle.circleBlackList, (ask) => {
  const one = needClubAs(ask, needOwnerOrAdmin)
  return rows(
    ask,
    ofClub(one).filter((row) => row.banned),
  )
})
answer(circle.circleUnrenewalList, (ask) => rows(ask, membersOf(needClubAs(ask, needOwner)).filter(isLapsed)))

/** Hides a member's posts from the caller. This works only if the caller can see a post with the member's name.
 *  Otherwise callers could hide members by guessed ids, and read their names in the list of hidden members. */
answer(circle.circleShieldCreate, (ask) => {
  const [me, row] = [ask.user(), find(memberships, ask.text('circles_user_id'))]
  const isAuthor = ({ club, by, anonymous }: Post) => club === row?.club && by === row.uid && !anonymous
  if (!row || !posts.some((post) => isAuthor(post) && isVisible(post, me))) refuse(404, '成员不存在')
  hiddenMembers.set(me, row.id, true)
  return done
})
answer(circle.circleShieldCancel, (ask) => {
  hiddenMembers.set(ask.user(), ask.number('circles_user_id'), false)
  return done
})
answer(circle.circleShieldList, (ask) => {
  const [me, one] = [ask.user(), needClub(ask)]
  const list = hiddenMembers.of(me).flatMap(({ id, on }) => {
    const row = [...memberships, ...formerMemberships].find(({ id: entry, club }) => entry === on && club === one.id)
    return row ? [{ id, circles_user_model: showMembership(me)(row) }] : []
  })
  return ok(list)
})

answer(circle.circleAnswersList, (ask) => {
  const one = needClub(ask)
  return ok(
    respondentsOf(one).map((row) => {
      const self = row.uid === ask.me?.id
      return {
        ...showMembership(ask.me)(row),
        number: posts.filter((post) => post.club === one.id && post.asked === row.uid && post.answered).length,
        introduce: row.introduction || userOf(row.uid)?.introduction,
        is_respondent: self ? (0 as const) : (1 as const),
        is_respondent_text: self ? '我自己' : '',
      }
    }),
  )
})

/** Cooperation on listings and customers. Each pair of listing and customer can be accepted and ended separately. */
import * as broker from '../../../src/api/broker'
import * as mechanism from '../../../src/api/mechanism'
import { cooperationStatus } from '../../../src/model/customer'
import { listingStatus } from '../../../src/model/room'
import { answer, refuse, type Ask } from '../../answers'
import { demandNoBlock } from '../../apart'
import { isOwn, memberOf } from '../../data/agencies'
import { closePairs, pairsOf, partnersIn } from '../../data/cooperations'
import { isParty, mayAccept } from '../../data/customerRights'
import { accept, findClient, findInvitation, invitations, invite, isAccepted, pairsNamed } from '../../data/customers'
import type { Client, Invitation, Pair } from '../../data/customerTypes'
import { cooperationRows, showClientCooperation, showRoomCooperation } from '../../data/customerViews'
import { notify } from '../../data/events'
import type { User } from '../../data/people'
import { apart } from '../../data/relations'
import { findRow, rowOf } from '../../data/rooms'
import { isKeeper, mayManage, mayRead } from '../../data/roomRights'
import type { Row } from '../../data/roomTypes'
import { list, record, text } from '../../fields'
import { actingAgency } from '../../identity'
import { done, ok, paged } from '../../lists'
import { fitsList } from '../house/roomFilter'
import { needRoom } from '../house/rooms'

export const needInvitation = (ask: Ask) =>
  findInvitation(ask.text('invite') || ask.text('uuid')) ?? refuse(404, '邀请已过期')

/** The call names a listing by its own id or by that of its row. */
export const rowNamed = (ask: Ask, key: unknown): Row => findRow(key) ?? rowOf(needRoom(ask, key))

export function agencyClient(ask: Ask, id: unknown): Client {
  const client = findClient(id) ?? refuse(404, '客户不存在或已删除')
  return memberOf(ask.user(), client.agency) ? client : refuse(403, '只能选择本机构的客户')
}

// Lists

/** Whether lists show the invitation. */
const stands = ({ status, until, from }: Invitation, me: User) =>
  status === cooperationStatus.accepted ||
  (status === cooperationStatus.invited && until > Date.now() && !apart(me, { id: from }))

function ofSide(ask: Ask, side: Invitation['side']): Invitation[] {
  const [me, invite] = [ask.user(), ask.text('invite')]
  const fits = ({ row }: Pair) => {
    const { room, status } = findRow(row)!
    return status !== listingStatus.deleted && fitsList(ask, room!)
  }
  return invitations.filter(
    (one) =>
      one.side === side &&
      stands(one, me) &&
      (!invite || one.uuid === invite) &&
      pairsOf(one).some((pair) => findClient(pair.client) && isParty(me, pair) && fits(pair)),
  )
}
answer([broker.roomCooperateList, broker.newroomCooperate], (ask) =>
  paged(ask, ofSide(ask, 'room'), (one) => showRoomCooperation(one, ask.me)),
)
for (const operation of [broker.clientCooperateList, broker.clientCooperateInviteList])
  answer(operation, (ask) => paged(ask, ofSide(ask, 'client'), (one) => showClientCooperation(one, ask.me)))
answer(broker.cooperateRoom, (ask) => paged(ask, cooperationRows(actingAgency(ask), ask.user())))

// Inviting

/** Refuses a listing that isn't open to cooperation. A listing of another agency or owner is open only if it names a
 *  share of the commission (`ZLYJ`). */
function checkOffered(me: User, { room, keeper, status }: Row) {
  if (status === listingStatus.sold || status === listingStatus.deleted)
    refuse(422, status === listingStatus.sold ? '该房源已成交' : '房源已删除')
  if (!room || !keeper || !mayRead(room, me) || (!room.ZLYJ && !mayManage(room, me))) refuse(403, '该房源未开放合作')
}

function inviteOn(ask: Ask, side: Invitation['side'], homes: Row[], people: Client[]) {
  const me = ask.user()
  if (!homes.length) refuse(422, '请选择房源')
  for (const row of homes) checkOffered(me, row)
  if (people.some(({ with_user }) => !with_user)) refuse(422, '公共池的客源不能合作')
  const ownHomes = homes.every((row) => isKeeper(me, row))
  const ownPeople = people.length > 0 && people.every(({ with_user, agency }) => isOwn(me, with_user, agency))
  if (!ownHomes && !ownPeople) refuse(403, '只有房源或客源的维护人可以发起合作')
  const keepers = [...homes.map(({ keeper }) => keeper), ...people.map(({ with_user }) => with_user)]
  for (const id of keepers) demandNoBlock(me, { id }, '无法邀请该维护人')
  // `mechanism.roomInvite` sends only the listing: no customers, and no share of the commission. So the share in the
  // listing's record applies, or 50 percent if it has none.
  const ZLYJ = ask.text('ZLYJ') || (people.length ? '' : String(homes[0]!.room!.ZLYJ ?? 50))
  if (!/^\d{1,2}$/.test(ZLYJ) && !(ZLYJ === '100' && ownHomes && ownPeople)) refuse(422, '自留业绩比例须为0至99的整数')
  const ids = (records: { id: number }[]) => [...new Set(records.map(({ id }) => id))]
  const { uuid } = invite({ side, from: me.id, rooms: ids(homes), clients: ids(people), ZLYJ: String(Number(ZLYJ)) })
  return ok({ invite: uuid })
}
answer([mechanism.roomInvite, broker.roomInviteCooperate], (ask) => {
  const people = list(text)(ask.arg.client ?? []).map((id) => agencyClient(ask, id))
  return inviteOn(ask, 'room', [rowNamed(ask, ask.text('roomId'))], people)
})
answer([broker.clientInviteCooperate, broker.clientCooperateInvite], (ask: Ask) => {
  const client = agencyClient(ask, ask.text('client') || ask.text('id'))
  const homes = list(record({ room_id: text }))(ask.arg.room ?? []).map((one) => rowNamed(ask, one.room_id))
  return inviteOn(ask, 'client', homes, [client])
})

// Accepting and ending

const named = (ask: Ask, pairs: Pair[]) =>
  pairsNamed(pairs, ask.text('client_id'), ask.text('room_id') && rowNamed(ask, ask.text('room_id')).id)

const tellPartners = (state: '达成' | '终止', pairs: Pair[], me: User, reason?: string) =>
  partnersIn(pairs, me).forEach((partner) => notify('cooperation', state, partner, me, reason))

/** Accepts an invitation, which consists of pairs of a listing and a customer. If the call names a listing or a
 *  customer, only pairs with it are accepted. Pairs that the caller has no right to accept stay open. */
function confirm(ask: Ask) {
  const me = ask.user()
  const invitation = needInvitation(ask)
  const client = ask.text('client_id')
  // If the invitation names no customer, the partner brings one.
  const clients = invitation.clients.length || !client ? invitation.clients : [agencyClient(ask, client).id]
  const pairs = named(ask, pairsOf({ ...invitation, clients }))
  const own = pairs.filter((pair) => mayAccept(me, invitation, pair))
  if (invitation.status > cooperationStatus.accepted || !pairs.length) refuse(422, '邀请已过期')
  if (!own.length) refuse(403, '只有受邀的维护人可以同意邀请')
  const fresh = own.filter((pair) => !isAccepted(invitation, pair))
  const isGone = ({ row }: Pair) => findRow(row)!.status === listingStatus.deleted
  const isOver = invitation.until < Date.now() || apart(me, { id: invitation.from })
  if (fresh.length && (isOver || fresh.some(isGone))) refuse(422, '邀请已过期')
  invitation.clients = clients
  for (const pair of fresh) {
    // The new terms replace an older cooperation on the same pair.
    for (const older of invitations) if (isAccepted(older, pair)) closePairs(older, [pair], cooperationStatus.ended)
    accept(invitation, pair, me.id)
  }
  tellPartners('达成', fresh, me)
  return done
}
answer([broker.inviteConfirm, broker.roomConfirmCooperate], confirm)
answer([broker.clientConfirmCooperate, broker.cooperateInviteConfirm], confirm)

export function ownPairs(ask: Ask, invitation: Invitation, among: Pair[]): Pair[] {
  const me = ask.user()
  const pairs = invitation.status > cooperationStatus.accepted ? [] : named(ask, among)
  if (!pairs.length) refuse(422, '该合作不存在或已结束')
  const own = pairs.filter((pair) => isParty(me, pair))
  return own.length ? own : refuse(403, '只有合作双方可以操作')
}

function end(ask: Ask) {
  const me = ask.user()
  const invitation = needInvitation(ask)
  const pairs = ownPairs(ask, invitation, pairsOf(invitation))
  const running = pairs.filter((pair) => isAccepted(invitation, pair))
  closePairs(invitation, pairs, 2)
  tellPartners('终止', running, me, ask.text('ZZYY').trim())
  return done
}
answer([broker.inviteEnd, broker.inviteRoomEnd], end)
answer(broker.stopClientCooperate, end)

answer(broker.mateClientroom, (ask) => {
  agencyClient(ask, ask.text('clientId'))
  needRoom(ask, ask.text('roomId'))
  return done
})

/** Viewings with customers, planned and past, and what the customers said. */
import { writeVideotape } from '../../../src/api/mechanism'
import dayjs from 'dayjs'
import * as room from '../../../src/api/room'
import { feedbackStatus } from '../../../src/model/customer'
import { listingStatus } from '../../../src/model/room'
import { answer, refuse, type Ask } from '../../answers'
import { addViewing, findClient, findWatch, invitations, isAccepted, viewings } from '../../data/customers'
import { isCustomerOf, mayChangeViewing, mayRead as mayReadClient, mayReadViewing } from '../../data/customerRights'
import type { Client, Watch } from '../../data/customerTypes'
import { showViewing } from '../../data/customerViews'
import { userOf } from '../../data/people'
import { isKeeper, mayRead } from '../../data/roomRights'
import { findRow } from '../../data/rooms'
import { stamp } from '../../data/seed'
import { list, number, text, textUpTo } from '../../fields'
import { parsed } from '../../json'
import { done, ok, paged } from '../../lists'
import { needRoom } from '../house/rooms'
import { needClient, servedClient } from './access'

/** Accepts only listings of the customer's agency, of the caller, or of an accepted cooperation on this customer.
 *  Otherwise agents could enter viewings of any listing, and publish their feedback below it. */
function houseFor(ask: Ask, client: Client, id: string, at: string): number {
  const row = findRow(id)
  if (!row?.room || !mayRead(row.room, ask.me)) return refuse(404, '房源不存在或已删除')
  const shared = invitations.some((one) => isAccepted(one, { row: row.id, client: client.id }))
  const atHand = row.agency === client.agency || isKeeper(ask.user(), row) || shared
  if (!atHand) refuse(403, '只能带看本机构或合作的房源')
  // Past viewings of a sold listing can still be entered.
  if (row.status === listingStatus.sold && at > stamp()) refuse(422, `“${row.room.name}”已成交`)
  return row.id
}

answer([room.uploadClientWatch, writeVideotape], (ask) => {
  const client = servedClient(ask, ask.text('client'))
  const sent = ask.fields({ DKFY: list(text), DKRQ: text, DKLX: text, address: text, lng: number, lat: number })
  const { DKRQ = '', address = '' } = sent
  const DKFY = [...new Set(sent.DKFY?.map((id) => houseFor(ask, client, id, DKRQ)))]
  if (!DKFY.length) refuse(422, '请选择带看房源')
  if (dayjs(DKRQ).format('YYYY-MM-DD HH:mm') !== DKRQ || !dayjs(DKRQ).isValid()) refuse(422, '请选择带看时间')
  if (!address.trim()) refuse(422, '请选择见面地点')
  const arranged = { ...sent, DKRQ, address, DKFY, client: client.id, by: ask.user().id }
  const noFeedback = { DKHX: '', DKFK: '', BMYYY: '', DWZS: '', describe: '' } as const
  return ok(DKFY.map((row) => addViewing({ ...arranged, ...noFeedback, row }).id))
})

answer(room.lookRecordList, (ask) => {
  const client = needClient(ask, ask.text('client_id'))
  const own = viewings.filter((watch) => watch.client === client.id && mayReadViewing(watch, ask.me))
  return paged(ask, own, (watch) => showViewing(watch, ask.me))
})

function needWatch(ask: Ask): Watch {
  ask.user()
  const watch = findWatch(ask.text('id')) ?? refuse(404, '带看记录已删除')
  needClient(ask, watch.client)
  return mayReadViewing(watch, ask.me) ? watch : refuse(404, '带看记录已删除')
}

/** The customer gets only home, time, place and agent. */
answer(room.getClientWatchDetail, (ask) => {
  const me = ask.user()
  const invitation = findWatch(ask.text('id'))
  const client = findClient(invitation?.client)
  if (!invitation || !client || mayReadClient(client, me)) return ok(showViewing(needWatch(ask), me))
  if (!isCustomerOf(invitation, me)) refuse(403, '看房日程发给了另一个手机号，请用该手机号登录后查看')
  // Agents may also show homes that aren't on the shelf yet, if they may read them themselves.
  needRoom({ me: userOf(invitation.by) }, findRow(invitation.row)?.room?.id)
  const { id, DKRQ, address, room: home, user } = showViewing(invitation, ask.me)
  return ok({ id, DKRQ, address, room: home, user })
})

/** Lists are stored and returned as JSON text. */
const ticks = (value: unknown) =>
  JSON.stringify(list(text)(typeof value === 'string' ? (parsed(value) ?? value) : value))

answer(room.clientWatchOperate, (ask: Ask) => {
  const watch = needWatch(ask)
  if (!mayChangeViewing(watch, ask.me)) refuse(403, '该客源还不属于你')
  if (ask.text('type') === 'delete') {
    viewings.splice(viewings.indexOf(watch), 1)
    return done
  }
  const describe = textUpTo(200, '带看反馈最多200字')
  Object.assign(watch, ask.fields({ DKHX: ticks, DKFK: ticks, BMYYY: text, describe }))
  if (ask.text('status'))
    Object.assign(
      watch,
      ask.number('status') === feedbackStatus.hidden
        ? { status: feedbackStatus.hidden, DWZS: '否' }
        : { status: feedbackStatus.shown, DWZS: '是' },
    )
  return done
})

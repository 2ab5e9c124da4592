/** Recording a deal: this stores its contract, takes the listing off the market and ends the listing's cooperations. */
import * as broker from '../../../src/api/broker'
import { contractStatus, dealType, type Deal } from '../../../src/model/customer'
import { areaOf } from '../../../src/model/houseFacts'
import { ownerOf } from '../../../src/model/listingWork'
import { listingStatus } from '../../../src/model/room'
import { answer, refuse, type Ask } from '../../answers'
import { addDeal, findClient, findInvitation, invitations, isAccepted } from '../../data/customers'
import { earnersOf, partnersIn } from '../../data/cooperations'
import type { Client } from '../../data/customerTypes'
import { endListing } from '../../data/endings'
import { notify } from '../../data/events'
import { userOf } from '../../data/people'
import { rowOf } from '../../data/rooms'
import { mayChangeRow } from '../../data/roomRights'
import type { Row } from '../../data/roomTypes'
import { checked, each, list, number, text, type Field } from '../../fields'
import { done } from '../../lists'
import { needRoom } from '../house/rooms'
import { agencyClient, needInvitation, ownPairs, rowNamed } from './cooperation'
import { demandOnShelf } from './listings'

const amount = checked(number, (value) => value === undefined || value >= 0, '金额和面积不能为负数')
const day = checked(text, (value) => /^(\d{4}-\d{2}-\d{2})?$/.test(value), '日期格式不正确')
/** Reads a list, also from a form that sends it as a text with commas. */
const several =
  (entry: Field<string>): Field<string[]> =>
  (value) =>
    list(entry)(typeof value === 'string' ? value.split(',').filter(Boolean) : value)

/** Stores the contract of a deal, takes the listing off the market and notifies the cooperation partners. In `terms`,
 *  the price of a sale is in 万元, and a rent is in 元 a month. Commissions and fees are in 元. */
function sign(ask: Ask, row: Row, client: Client | undefined, terms: Deal) {
  const me = ask.user()
  const room = row.room!
  const sale = room.JYLX === '出售'
  demandOnShelf(row)
  if (!terms.CJRQ) refuse(422, '成交日期不能为空')
  if (!terms.CJZJ) refuse(422, sale ? '请填写正确的成交总价' : '请填写正确的成交租金')
  const cooperation = client && terms.cooperate_uuid && findInvitation(terms.cooperate_uuid)
  const running = invitations.flatMap(({ accepted }) => accepted).filter((pair) => pair.row === row.id)
  addDeal({
    ZQ: '[]',
    HTFJ: [],
    ...terms,
    by: me.id,
    // Partners sign in the name of their own agency.
    agency: mayChangeRow(me, row) ? row.agency : client!.agency,
    row: row.id,
    client: client?.id,
    earners: cooperation ? earnersOf(cooperation, { row: row.id, client: client.id }) : undefined,
    status: contractStatus.signed,
    type_flag: sale ? dealType.sale : dealType.rent,
    room_name: room.name,
    sell_user: ownerOf(room).name,
    buy_user: client?.name ?? ask.text('buy_user').trim(),
    area: terms.area || areaOf(room),
    CJSJ: terms.CJRQ,
    ZJ: sale ? 0 : terms.CJZJ,
  })
  endListing(row, listingStatus.sold)
  for (const partner of partnersIn(running, me))
    if ([row.keeper, client?.with_user].includes(partner.uid)) notify('cooperation', '成交', partner, me)
    else notify('cooperation', '终止', partner, userOf(row.keeper)!, '房源已成交')
  return done
}

export const contractTerms = {
  ...each(amount, 'CJZJ', 'CJDJ', 'ZJ', 'area', 'YJZE', 'real_kickback', 'FWF', 'real_service_fee'),
  ...each(day, 'CJRQ', 'CJSJ'),
  ZQ: checked(several(day), ([from = '', to = '']) => from <= to, '结束时间不能早于开始时间'),
  HTFJ: several(text),
}

answer(broker.dealRoom, (ask: Ask) => {
  const me = ask.user()
  const row = rowOf(needRoom(ask, ask.text('ershoufang')))
  if (!mayChangeRow(me, row)) refuse(403, '只有房源的维护人可以录入成交')
  const KY = ask.text('KY')
  const cooperate_uuid = ask.text('cooperate_uuid') || undefined
  // The customer of a cooperation may belong to another agency.
  const client = cooperate_uuid ? findClient(KY) : KY ? agencyClient(ask, KY) : undefined
  const invitation = cooperate_uuid && findInvitation(cooperate_uuid)
  if (cooperate_uuid && !(invitation && client && isAccepted(invitation, { row: row.id, client: client.id })))
    refuse(422, '该合作不存在或已结束')
  const { ZQ = [], ZJ, CJSJ, ...terms } = ask.fields(contractTerms)
  return sign(ask, row, client, {
    ...terms,
    cooperate_uuid,
    CJRQ: terms.CJRQ || CJSJ,
    CJZJ: terms.CJZJ || ZJ,
    ZQ: JSON.stringify(ZQ),
  })
})

/** Records the deal of a cooperation. For a rental, all amounts are in 元. For a sale, the app sends the contract's sum
 *  in 元 and the commission in 万元, but the stored deal has them the other way round. */
function closeByDeal(ask: Ask) {
  ask.user()
  const invitation = needInvitation(ask)
  const [pair] = ownPairs(ask, invitation, invitation.accepted)
  const row = rowNamed(ask, pair!.row)
  const { HTBH, CJRQ, HTJE = 0, CJYJ = 0 } = ask.fields({ HTBH: text, CJRQ: day, ...each(amount, 'HTJE', 'CJYJ') })
  const unit = row.room!.JYLX === '出售' ? 10_000 : 1
  return sign(ask, row, findClient(pair!.client), {
    HTBH,
    CJRQ,
    cooperate_uuid: invitation.uuid,
    CJZJ: Number((HTJE / unit).toFixed(6)),
    YJZE: Number((CJYJ * unit).toFixed(2)),
  })
}
answer(broker.inviteDeal, closeByDeal)
answer(broker.inviteClientDeal, closeByDeal)

import * as broker from '../../../src/api/broker'
import { contractStatus, dealType, type Finance, type Performance } from '../../../src/model/customer'
import { coinsOf, sumOf } from '../../../src/utils/money'
import { answer, refuse, type Ask } from '../../answers'
import { agencyOf, membersOf } from '../../data/agencies'
import { oversees } from '../../data/agencyRights'
import { deals, findDeal, isVoid } from '../../data/customers'
import { mayManageDeal } from '../../data/customerRights'
import type { Deal } from '../../data/customerTypes'
import { showDeal } from '../../data/customerViews'
import { endDeal } from '../../data/endings'
import { notify } from '../../data/events'
import { sales, type Sale } from '../../data/orders'
import { userOf } from '../../data/people'
import { findRow } from '../../data/rooms'
import { latestFirst, same } from '../../data/seed'
import { list, oneOf, text } from '../../fields'
import { actingAgency } from '../../identity'
import { done, nestedList, ok, paged } from '../../lists'
import '../../samples/agencySamples'
import { contractTerms } from '../listing/deals'

const fits = (ask: Ask, name: string, value: unknown) => !ask.text(name) || same(value, ask.text(name))

function inPeriod(ask: Ask, day = '') {
  const [from, to] = [ask.text('start_time'), ask.text('end_time')]
  return day >= from && (!to || day.slice(0, 10) <= to)
}

function chosen(ask: Ask, isSeen: (deal: Deal) => boolean): Deal[] {
  return latestFirst(
    deals.filter((deal) => isSeen(deal) && inPeriod(ask, deal.created_at) && fits(ask, 'type_flag', deal.type_flag)),
  )
}

// Contracts

answer(broker.contractList, (ask) => {
  const [me, acting] = [ask.user(), actingAgency(ask)]
  const found = chosen(ask, (deal) => mayManageDeal(deal, me, acting)).filter(
    ({ status, room_name = '' }) => fits(ask, 'status', status) && room_name.includes(ask.text('room_name')),
  )
  return paged(ask, found, (deal) => showDeal(deal, ask.me))
})

function needDeal(ask: Ask): Deal {
  const [me, deal] = [ask.user(), findDeal(ask.text('contract_id'))]
  return deal && mayManageDeal(deal, me) ? deal : refuse(404, '合同不存在')
}
answer(broker.contractDetail, (ask) => ok(showDeal(needDeal(ask), ask.me)))

answer(broker.contractUpdate, (ask) => {
  const deal = needDeal(ask)
  if (deal.status !== contractStatus.signed) refuse(422, '合同已确认，不能再更改')
  const { ZQ, ...terms } = ask.fields({
    ...contractTerms,
    HTFJ: list(text),
    status: oneOf(...Object.values(contractStatus)),
    lose_efficacy: text,
  })
  const given = Object.entries(terms).filter(([, value]) => value !== undefined)
  Object.assign(deal, Object.fromEntries(given), ZQ && { ZQ: JSON.stringify(ZQ) })
  if (deal.type_flag === dealType.rent) deal.ZJ = deal.CJZJ
  if (!isVoid(deal)) return done
  endDeal(deal)
  const [me, row] = [ask.user(), findRow(deal.row)]
  for (const { uid, agency } of deal.earners ?? [])
    notify('cooperation', '失效', { row: row!, uid, agency }, me, ask.text('lose_efficacy'))
  return done
})

// Performance and finance

function counted(ask: Ask) {
  const me = ask.user()
  const all = oversees(me, actingAgency(ask))
  return (member: number) => (all || member === me.id) && fits(ask, 'with_user', member)
}

/** The deals in which members of the caller's agency earn a commission, even if another agency made the deal. `counts`
 *  chooses the members. The commission in the result is only the share of these members. */
function books(ask: Ask, counts = counted(ask)) {
  const acting = actingAgency(ask)
  const all = chosen(ask, () => true).flatMap((deal) => {
    const earners = deal.earners ?? [{ uid: deal.by, agency: deal.agency, percent: 100 }]
    const own = earners.filter(({ uid, agency }) => agency === acting && counts(uid))
    const percent = sumOf(own.map((one) => one.percent))
    const part = (amount: unknown) => Math.round((Number(amount) || 0) * percent) / 100
    return own.length ? [{ ...deal, YJZE: part(deal.YJZE), real_kickback: part(deal.real_kickback) }] : []
  })
  return { valid: all.filter((deal) => !isVoid(deal)), lapsed: all.filter(isVoid) }
}

const sum = (contracts: Deal[], name: 'YJZE' | 'real_kickback') => sumOf(contracts.map((deal) => deal[name]))
const totals = (contracts: Deal[]) => ({
  receivablesTotal: sum(contracts, 'YJZE'),
  actualPaymentTotal: sum(contracts, 'real_kickback'),
})

answer(broker.managementList, (ask) => {
  const counts = counted(ask)
  const members = membersOf({ id: actingAgency(ask) }).filter(({ uid }) => counts(uid))
  return nestedList(ask, members, ({ id, uid, XM, ZW }): Performance => {
    const { nickname, avatar } = userOf(uid)!
    return {
      id,
      with_user: uid,
      XM,
      nickName: nickname,
      ZW,
      avata: avatar,
      ...totals(books(ask, (member) => member === uid).valid),
    }
  })
})

/** What the agency has paid for its certification and its find-house service (机构找房服务). Empty if the user has
 *  filtered the finances by sale or rent (`type_flag`), since these fees are neither. */
function feesOf(ask: Ask): Sale[] {
  if (ask.text('type_flag')) return []
  const [counts, acting] = [counted(ask), actingAgency(ask)]
  const isFee = ({ ware: { kind }, about, agency }: Sale) =>
    kind === 'AGENCY_AUTH' ? agencyOf(about)?.id === acting : kind === 'MECHANISM_PUBLISH' && agency === acting
  return sales.filter((sale) => sale.paid && isFee(sale) && counts(sale.by) && inPeriod(ask, sale.pay_time))
}

answer(broker.getManagement, (ask) => {
  const [{ valid, lapsed }, fees] = [books(ask), feesOf(ask)]
  const received = valid.map(({ id, type_flag = dealType.sale, room_name = '', real_kickback, created_at }) => {
    return { id, type_flag, room_name, real_kickback: Number(real_kickback) || 0, created_at }
  })
  const paid = fees.map(({ id, ware, price, pay_time }) => {
    return {
      id: `fee ${id}`,
      type_flag: dealType.fee,
      room_name: ware.name,
      real_kickback: -coinsOf(price),
      created_at: pay_time,
    }
  })
  return ok({
    ...totals(valid),
    refundTotal: sum(lapsed, 'real_kickback'),
    expenditureTotal: sumOf(fees.map(({ price }) => coinsOf(price))),
    data: paged(ask, latestFirst<Finance['data'][number]>([...received, ...paid])).data,
  })
})

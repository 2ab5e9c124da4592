/** The agency's contracts, and what its members have earned with them. */
import * as broker from '../../../src/api/broker'
import type { Performance } from '../../../src/model/customer'
import { answer, refuse, type Ask } from '../../answers'
import { agencyOf, membersOf, showMember } from '../../data/agencies'
import { deals, findDeal, showDeal, type Deal } from '../../data/customers'
import { isHead } from '../../data/rooms'
import { same, stamp } from '../../data/seed'
import { each, text, textOrNumber, textOrTexts } from '../../fields'
import { actingAgency } from '../../identity'
import { listOf } from '../../json'
import { done, ok, paged } from '../../lists'

const jsonText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(listOf(value)))

/** What can still be changed until a contract is confirmed. */
const dealTerms = {
  ...each(textOrNumber, 'CJZJ', 'CJDJ', 'area', 'YJZE', 'real_kickback', 'FWF', 'real_service_fee', 'lose_efficacy'),
  CJRQ: text,
  HTFJ: textOrTexts,
}

const inMonth = (ask: Ask, date: string) => {
  const month = ask.number('month')
  const [from, to] = [ask.text('start_time'), ask.text('end_time')]
  return (
    (!month || date.slice(0, 7) === stamp(month).slice(0, 7)) &&
    (!from || date >= from) &&
    (!to || date.slice(0, 10) <= to)
  )
}
/** Heads see the agency's contracts, the others their own. */
const seen = (ask: Ask) => {
  const me = ask.user()
  const agency = actingAgency(ask)
  const head = isHead(me, agency)
  return deals.filter((deal) => deal.by === me.id || (head && deal.agency === agency))
}

answer(broker.contractList, (ask) => {
  const [status, flag] = [ask.text('status'), ask.text('type_flag')]
  const list = seen(ask).filter(
    (deal) =>
      inMonth(ask, String(deal.CJRQ)) &&
      (!status || same(deal.status, status)) &&
      (!flag || same(deal.type_flag, flag)) &&
      (deal.room_name ?? '').includes(ask.text('room_name')),
  )
  return paged(ask, list, (deal) => showDeal(deal, ask.me))
})
const needDeal = (ask: Ask, id: string) => {
  const deal = findDeal(id)
  return deal && seen(ask).includes(deal) ? deal : refuse(404, '合同不存在')
}
answer(broker.contractDetail, (ask) => ok(showDeal(needDeal(ask, ask.text('contract_id')), ask.me)))
answer(broker.contractUpdate, (ask) => {
  const deal = needDeal(ask, ask.text('contract_id'))
  if (deal.status !== 1) refuse(422, '合同已确认，不能再更改')
  Object.assign(deal, ask.fields(dealTerms))
  if (ask.arg.ZQ !== undefined) deal.ZQ = jsonText(ask.arg.ZQ ?? [])
  if ([1, 2, 3].includes(ask.number('status'))) deal.status = ask.number('status') as 1
  return done
})

const sum = (list: Deal[], name: 'YJZE' | 'real_kickback' | 'FWF') =>
  list.reduce((total, deal) => total + (Number(deal[name]) || 0), 0)
answer(broker.managementList, (ask) => {
  ask.user()
  const agency = agencyOf(actingAgency(ask))
  const wanted = ask.text('with_user')
  const visible = seen(ask).filter(({ CJRQ }) => inMonth(ask, String(CJRQ)))
  const members = agency ? membersOf(agency).filter(({ uid }) => !wanted || same(uid, wanted)) : []
  const { data } = paged(ask, members, (member): Performance => {
    const own = visible.filter(({ by }) => by === member.uid)
    const { nickname, avatar } = showMember(member).user
    return {
      id: member.id,
      with_user: member.uid,
      XM: member.XM,
      nickName: nickname,
      ZW: member.ZW,
      avata: avatar,
      receivablesTotal: sum(own, 'YJZE'),
      actualPaymentTotal: sum(own, 'real_kickback'),
    }
  })
  return ok({ data })
})
answer(broker.getManagement, (ask) => {
  const wanted = ask.text('with_user')
  const list = seen(ask).filter(({ CJRQ, by }) => inMonth(ask, String(CJRQ)) && (!wanted || same(by, wanted)))
  const valid = list.filter(({ status }) => status !== 3)
  return ok({
    receivablesTotal: sum(valid, 'YJZE'),
    actualPaymentTotal: sum(valid, 'real_kickback'),
    refundTotal: sum(
      list.filter(({ status }) => status === 3),
      'real_kickback',
    ),
    expenditureTotal: Math.round(sum(valid, 'FWF') * 0.3),
    data: paged(ask, valid).data.map(({ type_flag = 1, room_name = '', real_kickback, created_at }) => {
      return { type_flag, room_name, real_kickback: Number(real_kickback) || 0, created_at }
    }),
  })
})

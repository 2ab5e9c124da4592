/** The balances, incomes and costs. */
import * as mine from '../../../src/api/mine'
import * as payment from '../../../src/api/payment'
import {
  costKinds,
  costState,
  incomeKinds,
  incomeState,
  labelOf,
  orderTypes,
  type Codes,
} from '../../../src/tables/money'
import { answer } from '../../answers'
import { salesOf } from '../../data/orders'
import { earningsOf, payoutsOf, purseOf, totalOf } from '../../data/wallets'
import { coinsOf } from '../../../src/utils/money'
import type { User } from '../../data/people'
import { nestedList, ok, paged } from '../../lists'
import { holderOf } from './holder'
import { demandProof } from './password'

answer(payment.getOrderWallet, (ask) => {
  const { coins, income, frozen, pending, withdrawing } = purseOf(demandProof(ask, 'wallet'), holderOf(ask))
  return ok({
    explorer: coinsOf(coins),
    in_come: coinsOf(income),
    freeze: coinsOf(frozen),
    pengding: coinsOf(pending),
    withdraw: coinsOf(withdrawing),
  })
})

/** All orders except recharges, paid or not. */
const costsOf = (me: User) =>
  salesOf(me).flatMap(({ id, ware, price, paid, closed, pay_time, created_at }) => {
    const expenditure_to = orderTypes[ware.kind].cost
    const status = paid ? costState.paid : closed ? costState.refunded : costState.unpaid
    return expenditure_to ? { id, expenditure_to, status, price, created_at: pay_time || created_at } : []
  })

/** The sum of each kind in fen, the largest first. */
const shares = <T extends { price: number }>(rows: T[], member: keyof T, kinds: Codes) =>
  Object.entries(kinds)
    .map(([code, name]) => ({ name, total: totalOf(rows.filter((row) => row[member] === Number(code))) }))
    .filter(({ total }) => total)
    .sort((a, b) => b.total - a.total)

answer(payment.walletExpenditure, (ask) => {
  const paid = costsOf(demandProof(ask, 'wallet')).filter(({ status }) => status === costState.paid)
  return ok({
    income: shares(earningsOf(holderOf(ask)), 'income_from', incomeKinds),
    expenditure: shares(paid, 'expenditure_to', costKinds),
  })
})

const fits = (wanted: number, code: number) => !wanted || wanted === code

answer(payment.getOrderExpenditure, (ask) => {
  const [kind, status] = [ask.number('expenditure_to'), ask.number('status')]
  const list = costsOf(ask.user()).filter((one) => fits(kind, one.expenditure_to) && fits(status, one.status))
  return nestedList(ask, list, (cost) => ({ ...cost, price: coinsOf(cost.price) }))
})

answer(mine.userIncome, (ask) => {
  const [kind, wanted] = [ask.number('income_from'), ask.number('status')]
  const list = earningsOf(holderOf(ask)).filter((one) => fits(kind, one.income_from) && fits(wanted, one.status))
  return paged(ask, list, ({ id, income_from, status, price, created_at }) => {
    return { id, income_from, status, price: coinsOf(price), created_at }
  })
})

answer(mine.profit, (ask) => {
  const holder = holderOf(ask)
  const earned = earningsOf(holder)
  return {
    count: coinsOf(totalOf(earned.filter(({ status }) => status === incomeState.settled))),
    extract: coinsOf(totalOf(payoutsOf(holder))),
    data: earned.slice(0, 20).map(({ income_from, price, status }) => ({
      commodity: { name: labelOf(incomeKinds, income_from), price: coinsOf(price) },
      options: status === incomeState.settled ? 1 : 0,
    })),
  }
})

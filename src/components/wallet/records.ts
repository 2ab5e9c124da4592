/** The four lists of payments (incomes, costs, withdrawals and recharges), with the same kind of row. */
import { order, userIncome } from '@/api/mine'
import { getOrderExpenditure, incomeWithdrawList } from '@/api/payment'
import type { Id } from '@/model/answer'
import { payStatus } from '@/model/money'
import { costKinds, costState, costStates, incomeKinds, incomeStates, labelOf, type Codes } from '@/tables/money'
import { readPage } from '@/utils/answers'
import { clock } from '@/utils/clock'

interface MoneyRecord {
  id: Id
  /** Only incomes and costs have a kind. */
  kind?: string
  amount: string
  time: string
  state: string
  failed?: boolean
  pale?: boolean
}

/** The chosen code for each group. Null means all. */
export type Filter = Record<string, number | null>

export interface FilterGroup {
  name: string
  key: string
  children: { name: string; value: number }[]
}

export interface RecordSource {
  load(page: number, filter: Filter): Promise<MoneyRecord[]>
  filter?: { tabs: FilterGroup[]; title(filter: Filter): string }
}

export const pageSize = 10

const rowsOf = <T>(answer: { data?: T[] | { data: T[] } }) => readPage<T>(answer).rows
const timeOf = (time: string) => (time ? clock(time).format('M月DD日 HH:mm') : '')
const group = (name: string, key: string, codes: Codes): FilterGroup => ({
  name,
  key,
  children: Object.entries(codes).map(([value, label]) => ({ name: label, value: Number(value) })),
})

export const incomes: RecordSource = {
  load: async (page, filter) =>
    rowsOf(await userIncome({ page, pageSize, ...filter })).map(({ id, income_from, status, created_at, price }) => ({
      id,
      kind: labelOf(incomeKinds, income_from),
      amount: `+ ₮${price}`,
      time: timeOf(created_at),
      state: labelOf(incomeStates, status),
    })),
  filter: {
    tabs: [group('收益类型', 'income_from', incomeKinds), group('收益状态', 'status', incomeStates)],
    title({ income_from, status }) {
      const [state, kind] = [incomeStates[status ?? 0], incomeKinds[income_from ?? 0]]
      return state && kind ? state + kind : `${state ?? kind ?? '全部'}收益`
    },
  },
}

export const costs: RecordSource = {
  load: async (page, filter) =>
    rowsOf(await getOrderExpenditure({ page, pageSize, ...filter })).map((cost) => ({
      id: cost.id,
      kind: labelOf(costKinds, cost.expenditure_to),
      amount: `- ₮${cost.price}`,
      time: timeOf(cost.created_at),
      state: labelOf(costStates, cost.status),
      failed: cost.status === costState.unpaid,
      pale: cost.status !== costState.paid,
    })),
  filter: {
    tabs: [group('收益类型', 'expenditure_to', costKinds)],
    title: ({ expenditure_to }) => costKinds[expenditure_to ?? 0] ?? '全部费用',
  },
}

export const withdrawals: RecordSource = {
  load: async (page) =>
    rowsOf(await incomeWithdrawList({ params: { page } })).map(({ id, price, date, status }) => {
      const paidOut = status === 1
      return { id, amount: String(price), time: date, state: paidOut ? '已提现成功' : '提现中', failed: !paidOut }
    }),
}

export const recharges: RecordSource = {
  load: async (page) =>
    rowsOf(await order({ params: { page, type: 'CZ' } })).map(({ id, order_total_price, pay_time = '', pay_statu }) => {
      const failed = pay_statu !== payStatus.paid
      const state = failed ? '支付失败' : '支付成功'
      return { id, amount: String(order_total_price ?? ''), time: pay_time, state, failed, pale: failed }
    }),
}

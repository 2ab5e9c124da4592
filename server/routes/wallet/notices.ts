/** Whoever earns something hears of it. */
import { leave } from '../../data/messages'
import type { Sale } from '../../data/orders'
import { whenPaid } from '../../data/payments'
import { coinsOf } from '../../../src/utils/money'
import { incomeKinds, labelOf, orderTypes, type OrderKind } from '../../../src/tables/money'
import { addressOf, userOf } from '../../data/people'

const INCOMES = '/pages/mi/homePage/wallet/billList?type=SY'

function deedOf({ by, ware: { kind, name } }: Sale): string {
  // The asker may be anonymous.
  if (kind === 'CIRCLE_QUESTIONS') return '圈友向你提问'
  return `${userOf(by)!.nickname} ${kind === 'NEWS_BUY' || kind === 'VIDEO_BUY' ? `购买《${name}》` : name}`
}

const earning = (Object.keys(orderTypes) as OrderKind[]).filter((kind) => orderTypes[kind].income)
whenPaid(earning, (sale) => {
  const { seller, kind } = sale.ware
  if (!seller || !sale.price) return
  const title = `${labelOf(incomeKinds, orderTypes[kind].income)}收益 ₮${coinsOf(sale.price)}`
  leave({ to: seller, type: 'notify', title, content: deedOf(sale), path: INCOMES, image: addressOf('seed/desk.svg') })
})

/** Withdrawals of income, and the bank card that receives them. */
import * as payment from '../../../src/api/payment'
import type { InvoiceDelivery } from '../../../src/model/money'
import { leastPayout } from '../../../src/tables/money'
import { isMoney, coinsOf, fenOf } from '../../../src/utils/money'
import { answer, refuse, type Ask } from '../../answers'
import { applicationOf, bankCards, payoutsOf, purseOf, withdraw } from '../../data/wallets'
import type { User } from '../../data/people'
import { each, list, text } from '../../fields'
import { actingAgency } from '../../identity'
import { done, ok, paged } from '../../lists'
import { holderOf, treasuryOf } from './holder'
import { demandProof } from './password'

const demandRealName = (me: User) => void (me.certified || refuse(422, '未查询到实名信息'))

function bankOf(ask: Ask) {
  const agency = treasuryOf(ask)
  if (agency) return { bank_name: agency.bank_name ?? '', bank_card_no: agency.bank_num ?? '' }
  const card = bankCards.get(ask.user().id) ?? ''
  return { bank_name: card && '海峡银行', bank_card_no: card }
}

answer(payment.getWithdrawInfo, (ask) => {
  const me = demandProof(ask, 'wallet')
  const holder = holderOf(ask)
  const { number, saved } = applicationOf(holder)
  return ok({
    money: {
      balance: coinsOf(purseOf(me, holder).income),
      wallet_uuid: number,
      save_wallet_price: saved && coinsOf(saved.price),
      save_invoice: saved?.invoice,
    },
    withbankInfo: { name: me.card_name ?? '', card_number: me.card_number ?? '', ...bankOf(ask) },
  })
})

function demandInvoice({ url, user_name, user_phone, user_address }: InvoiceDelivery): void {
  if (url?.some(Boolean) || [user_name, user_phone, user_address].every((one) => one?.trim())) return
  refuse(422, url ? '请上传发票' : '请填写回寄信息')
}

answer(payment.incomeWithdraw, (ask) => {
  const me = demandProof(ask, 'wallet')
  const agency = treasuryOf(ask)
  if (!agency && actingAgency(ask)) refuse(403, '权限不足')
  if (!agency) demandRealName(me)
  const by = holderOf(ask)
  const application = applicationOf(by)
  const number = ask.text('wallet_uuid')
  if (!isMoney(ask.text('price'))) refuse(422, '提现金额最多保留两位小数')
  const price = fenOf(ask.number('price'))
  // With the same number, another phone may have withdrawn another amount.
  if (payoutsOf(by).some((payout) => payout.number === number && payout.price === price))
    refuse(422, '该笔提现已申请成功，请勿重复提交')
  if (number !== application.number) refuse(422, '提现订单已失效，请查看提现记录后重试')
  const least = leastPayout[agency ? 'agency' : 'person']
  if (price < fenOf(least)) refuse(422, `提现金额不能小于${least}元`)
  if (price > purseOf(me, by).income) refuse(422, '可提现余额不足')

  const invoice = agency && ask.fields({ url: list(text), ...each(text, 'user_name', 'user_phone', 'user_address') })
  if (invoice && ask.text('flag') === '1') {
    application.saved = { price, invoice }
    return done
  }
  const card = bankOf(ask).bank_card_no || refuse(422, agency ? '请先绑定银行信息' : '请先绑定银行卡')
  if (invoice) demandInvoice(invoice)
  withdraw({ by, price, card, invoice })
  return done
})

answer(payment.incomeWithdrawList, (ask) =>
  paged(ask, payoutsOf(holderOf(ask)), ({ id, price, created_at, paidOut }) => {
    return { id, price: coinsOf(price), date: created_at, status: Number(paidOut) }
  }),
)

answer(payment.changeBankInfo, (ask) => {
  const me = demandProof(ask, 'wallet')
  if (treasuryOf(ask)) refuse(403, '如需修改信息，请前往机构信息处修改')
  demandRealName(me)
  const card = ask.text('bankCardNo').replace(/\s/g, '')
  if (!/^\d{12,19}$/.test(card)) refuse(422, '银行卡号不正确')
  bankCards.set(me.id, card)
  return ok(true)
})

/** Invoices for orders, and the saved invoice titles. */
import * as payment from '../../../src/api/payment'
import {
  invoiceKind,
  agencyBilling,
  invoiceBuyer,
  titleOwner,
  type Billing,
  type InvoiceTitle,
} from '../../../src/model/money'
import { isEmail } from '../../../src/utils/email'
import { answer, refuse, type Ask } from '../../answers'
import { ownOf } from '../../data/ownRights'
import { agencyOf } from '../../data/agencies'
import { billableSales, invoices, issueInvoice, nextInvoiceId, invoiceTitles, type Invoice } from '../../data/invoices'
import { salesOf } from '../../data/orders'
import { totalOf } from '../../data/wallets'
import { coinsOf } from '../../../src/utils/money'
import { each, list, oneOf, text } from '../../fields'
import { actingAgency } from '../../identity'
import { done, ok, paged } from '../../lists'
import { showSale } from './payment'

answer(payment.getInvoiceMake, (ask) => ({ number: coinsOf(totalOf(billableSales(ask.user()))) }))

const showInvoice = ({ id, FPTTMC, total, created_at, pdf_url }: Invoice) => {
  return { id, FPTTMC, order_total_price: coinsOf(total), pay_time: created_at, pdf_url }
}
answer(payment.orderUnpaidList, (ask) => {
  const me = ask.user()
  if (ask.text('is_it_invoic') !== '1') return paged(ask, billableSales(me), showSale)
  const issued = ownOf(me, invoices)
  return paged(ask, issued, showInvoice)
})
answer(payment.invoiceInfo, (ask) => {
  const me = ask.user()
  const invoice = ownOf(me, invoices).find(({ uuid }) => uuid === ask.text('uuid'))
  return ok(showInvoice(invoice ?? refuse(404, '发票不存在')))
})

const billing = each(text, 'FPTTMC', 'TYSHXYDM', 'SPRXM', 'SPRSJ', 'SPRYX', 'ZCDZ', 'ZCDH', 'KHYH', 'YHZH', 'ZJDZ')

function billingIn(ask: Ask, fixed: Partial<Billing> = {}): Billing {
  const sent = { FPTTMC: '', TYSHXYDM: '', SPRXM: '', SPRSJ: '', SPRYX: '', ...ask.fields(billing), ...fixed }
  if (!sent.FPTTMC?.trim() || !sent.TYSHXYDM?.trim()) refuse(422, '请填写发票抬头和税号')
  if (!isEmail(sent.SPRYX)) refuse(422, '请正确填写邮箱')
  return sent
}

answer(payment.invoiceApply, (ask) => {
  const me = ask.user()
  const form = ask.fields({
    order_ids: list(text),
    FPLX: oneOf(...Object.values(invoiceKind)),
    FPTTLX: oneOf(...Object.values(invoiceBuyer)),
  })
  const { FPLX = invoiceKind.ordinary, FPTTLX = invoiceBuyer.person } = form
  const wanted = new Set(form.order_ids)
  const chosen = billableSales(me).filter(({ id }) => wanted.has(String(id)))
  if (!chosen.length || chosen.length !== wanted.size) {
    const isDone = salesOf(me).some(({ id, invoiced }) => invoiced && wanted.has(String(id)))
    refuse(422, isDone ? '所选订单已开票，请在开票历史中查看' : '所选订单不能开票')
  }
  if (FPLX === invoiceKind.ordinary) issueInvoice({ ...billingIn(ask), FPLX, FPTTLX }, chosen)
  else {
    const agency = agencyOf(actingAgency(ask)) ?? refuse(403, '仅机构可以申请专用发票')
    issueInvoice({ ...billingIn(ask, agencyBilling(agency)), FPLX, FPTTLX: invoiceBuyer.company }, chosen)
  }
  return done
})

answer(payment.invoiceTitleList, (ask) => {
  const me = ask.user()
  const own = ownOf(me, invoiceTitles)
  return paged(ask, own, ({ by: _, ...title }): InvoiceTitle => title)
})
answer(payment.invoiceTitleCreate, (ask) => {
  const by = ask.user().id
  invoiceTitles.unshift({
    ...billingIn(ask),
    FPTTLX: ask.text('FPTTLX') === titleOwner.company ? titleOwner.company : titleOwner.person,
    id: nextInvoiceId(),
    by,
  })
  return done
})

/** Issued invoices with their documents, and the billing data that users keep for later invoices. */
import { randomUUID } from 'node:crypto'
import type { InvoiceForm, InvoiceTitle } from '../../src/model/money'
import { storedFiles } from '../files'
import { pdfOf } from '../pdf'
import { salesOf, type Sale } from './orders'
import { totalOf } from './wallets'
import { coinsOf } from '../../src/utils/money'
import { addressOf } from './people'
import { sequence, stamp } from './seed'

export interface Invoice extends InvoiceForm {
  id: number
  uuid: string
  by: number
  total: number
  created_at: string
  pdf_url: string
}
export const invoices: Invoice[] = []
export const invoiceTitles: (InvoiceTitle & { by: number })[] = []
export const nextInvoiceId = sequence(96_001)

/** The user's orders that can be invoiced. Orders paid from the wallet can't: the user gets an invoice for the wallet's
 *  top-up instead. */
export const billableSales = (user: { id: number }) =>
  salesOf(user).filter(
    (sale) => sale.paid && sale.channel !== 'balance' && sale.price > 0 && !sale.invoiced && !sale.refundable?.(),
  )

const documentOf = ({ id, FPLX, FPTTMC, TYSHXYDM, total, created_at }: Invoice) =>
  pdfOf([
    { text: `电子发票（${FPLX === 1 ? '增值税专用发票' : '普通发票'}）`, size: 22 },
    { text: `发票号码：${id}` },
    { text: `开票日期：${created_at.slice(0, 10)}` },
    { text: `购买方名称：${FPTTMC}` },
    { text: `纳税人识别号：${TYSHXYDM}` },
    { text: '项目名称：*现代服务*服务费' },
    { text: `价税合计：${coinsOf(total).toFixed(2)}元`, size: 16 },
    { text: '本票由本地服务生成，仅供演示，不作报销凭证。', size: 10 },
  ])

/** The document opens without a login: only its random address protects it. */
export function issueInvoice(form: Omit<InvoiceForm, 'order_ids'>, orders: Sale[], created_at = stamp()): void {
  const uuid = randomUUID()
  const key = `invoices/${uuid}.pdf`
  const covered = { order_ids: orders.map(({ id }) => id), by: orders[0]!.by, total: totalOf(orders) }
  const invoice = { ...form, ...covered, id: nextInvoiceId(), uuid, created_at, pdf_url: addressOf(key) }
  for (const sale of orders) sale.invoiced = true
  invoices.unshift(invoice)
  storedFiles.set(key, { body: documentOf(invoice), type: 'application/pdf' })
}

/** The fields and rules of an invoice request and of a saved title. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rule, Rules } from '@/components/form/rules'
import { heading } from '@/components/form/sections'
import type { Id } from '@/model/answer'
import { invoiceBuyer, titleOwner, type Billable, type Billing } from '@/model/money'
import { checkPhone } from '@/utils/common'
import { isEmail } from '@/utils/email'

/** The orders to invoice, as the page with the list of orders passes them. */
export interface InvoicedOrders {
  values: Id[]
  valueList: Billable[]
  price: string
}

type Name = keyof Billing
type Row = FieldRecord & { rule?: Rule }

const LICENCE = '请根据营业执照填写'
const PERMIT = '请根据开户许可证填写'

const common: Record<Name, Partial<FieldRecord>> = {
  FPTTMC: { label: '发票抬头', maxlength: 60 },
  TYSHXYDM: { label: '纳税人识别号', code: true, maxlength: 30 },
  ZCDZ: { label: '注册地址', placeholder: LICENCE },
  ZCDH: { label: '注册电话', placeholder: LICENCE },
  KHYH: { label: '开户银行', placeholder: PERMIT },
  YHZH: { label: '银行账号', placeholder: PERMIT, type: 'number', maxlength: 20 },
  SPRXM: { label: '姓名', placeholder: '请输入姓名' },
  SPRSJ: { label: '联系电话', placeholder: '请输入联系电话', type: 'number', phone: true, maxlength: 11 },
  SPRYX: { label: '电子邮箱', email: true },
  ZJDZ: { label: '收件地址' },
}

const row = (name: Name, own: Partial<Row> = {}): Row => ({ type: 'text', name, ...common[name], ...own })
const choice = (name: string, label: string, entries: [string, Id][]): Row => {
  return { type: 'radio', name, label, option: entries.map(([text, value]) => ({ name: text, value })) }
}

const isFilled = (value: unknown) => String(value).trim() !== ''
const needs = (message: string, validator = isFilled): Rule => ({ required: true, show: true, message, validator })
const live = (rule: Rule): Rule => ({ ...rule, trigger: ['change', 'blur'] })
const unitRule = (name: Name) => needs(`${common[name].label}不能为空`)

const personName = { label: '身份证名称', rule: live(needs('身份证名称不能为空')) }
const personNumber = { label: '身份证号', rule: live(needs('身份证号不能为空')) }
const unitName = { rule: live(unitRule('FPTTMC')) }
const unitNumber = { rule: live(unitRule('TYSHXYDM')) }
const registration: Name[] = ['ZCDZ', 'ZCDH', 'KHYH', 'YHZH']
const receiver = heading('收票人信息')

function formOf(rows: (Row | false)[]): { fields: FieldRecord[]; rules: Rules } {
  const shown = rows.filter((one) => one !== false)
  return {
    fields: shown.map(({ rule: _, ...field }) => field),
    rules: Object.fromEntries(shown.flatMap(({ name, rule }) => (rule ? [[name, [rule]]] : []))),
  }
}

const DIGITAL = `*提示：
1、Quorvi平台开具全面数字化的电子发票（数电票），其法律效力、基本用途与纸质发票相同，可用于报销入账。带有“普通发票”字样的数电票等同于普通发票，带有“增值税专用发票”字样的等同于增值税专用发票。
2、数电普票与数电专票票面样式相同，均不邮寄。平台确认申请后开具发票，可在发票详情页预览、下载，也可通过电子邮箱接收。`
const SPECIAL = `*开具增值税专用发票须知
根据《增值税暂行条例》，纳税人不得向个人开具增值税专用发票，个人申请须已获得受票公司的授权。非法出售增值税专用发票属于犯罪行为。请仔细阅读本声明，不合规申请的法律责任由申请人承担。`

interface Request {
  inAgency: boolean
  special: boolean
  person: boolean
}

export function requestForm({ inAgency, special, person }: Request) {
  const pickable = { suffix: 'icon-bars' }
  const email = row('SPRYX', { placeholder: '用于向您发送电子发票', rule: needs('请正确填写邮箱', isEmail) })
  const head: (Row | false)[] = [
    inAgency &&
      choice('FPLX', '发票类型', [
        ['普通发票', 2],
        ['专用发票', 1],
      ]),
    { type: 'tip', label: special ? `${SPECIAL}\n\n${DIGITAL}` : DIGITAL },
  ]
  if (special)
    return formOf([
      ...head,
      row('FPTTMC', { ...unitName, label: '单位名称', readOnly: true }),
      row('TYSHXYDM', { ...unitNumber, readOnly: true }),
      ...registration.map((name) => row(name, { rule: unitRule(name), readOnly: true })),
      receiver,
      row('SPRXM', { placeholder: '专用发票必填，请输入姓名', rule: needs('收票人姓名不能为空') }),
      row('SPRSJ', { rule: live(needs('请正确填写联系电话', (value) => checkPhone(String(value)))) }),
      email,
      row('ZJDZ', { placeholder: '专用发票选填，用于接收专票详细地址' }),
    ])
  return formOf([
    ...head,
    choice('FPTTLX', '发票抬头类型', [
      ['个人', invoiceBuyer.person],
      ['单位', invoiceBuyer.company],
    ]),
    row('FPTTMC', {
      ...(person ? personName : unitName),
      ...pickable,
      placeholder: person ? '填写身份证名称' : '填写发票抬头',
    }),
    row('TYSHXYDM', {
      ...(person ? personNumber : unitNumber),
      placeholder: person ? '填写身份证号' : '请输入纳税人识别号',
    }),
    receiver,
    row('SPRSJ'),
    email,
  ])
}

export function titleForm(person: boolean) {
  const type = choice('FPTTLX', '发票抬头类型', [
    ['个人', titleOwner.person],
    ['企业单位', titleOwner.company],
  ])
  const email = row('SPRYX', { placeholder: '用于接收电子发票邮箱', rule: needs('请填写邮箱', isEmail) })
  if (person)
    return formOf([
      type,
      row('FPTTMC', { ...personName, placeholder: '请填写身份证名称' }),
      row('TYSHXYDM', { ...personNumber, placeholder: '请填写身份证号' }),
      receiver,
      row('SPRSJ'),
      email,
    ])
  return formOf([
    type,
    row('FPTTMC', { placeholder: '请填写营业执照上的全称', rule: live(needs('单位名称不能为空')) }),
    row('TYSHXYDM', { ...unitNumber, placeholder: '请填写纳税登记证上的编号' }),
    heading('选填项'),
    ...registration.map((name) => row(name)),
    receiver,
    row('SPRXM'),
    row('SPRSJ'),
    email,
    row('ZJDZ', { placeholder: '用于接收专票详细地址' }),
  ])
}

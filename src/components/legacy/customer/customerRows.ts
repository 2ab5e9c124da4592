/** The older form to enter a customer: its fields, its rules and its request. */
import { markRaw } from 'vue'
import { clientEnter } from '@/api/user'
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rule, Rules } from '@/components/form/rules'
import { band, heading } from '@/components/form/sections'
import type { Option } from '@/components/form/types'
import { useAct } from '@/composables/action'
import { usePage, type Query } from '@/platform/pages'
import { grouped } from '@/tables/dictionary/entries'
import { labels } from '@/tables/labels'
import { checkPhone } from '@/utils/common'
import ImportHeading from './ImportHeading.vue'
import { afterProperty, joined, pairField, rents, second, totalPrices, wheels, type Pair } from './pairs'

/**
 * The keys of this table are the field names of the form: `FlatCustomer`, `emptyCustomer` and
 * `customerRules` derive from them. A new key starts empty and is required at once, so it also
 * needs a row in `customerFields` to be filled in and a line in `requestOf` to be sent.
 */
const messages = {
  name: '请输入业主姓名',
  sex: '请选择性别',
  phone: '请输入手机号码',
  source: '请选择客户意愿',
  stars: '请选择委托来源',
  grouping: '请选择客源分组',
  loan: '请选择贷款情况',
  type: '请选择需求类型',
  property: '请选择需求物业',
  totalPrice: '请选择心理总价',
  rent: '请选择心理租金',
  unitPrice: '请选择心理单价',
  objective: '请选择目的',
  district: '请选择商圈',
  residential: '请选择小区',
  place: '请选择工作地点',
  measure: '请选择面积',
  housewear: '请选择居室',
}

/** Two names are swapped: `source` is the number of stars, and `stars` is the source. */
export type FlatCustomer = Record<keyof typeof messages, string | number | Pair>

/**
 * Builds a new object per call, so two forms don't share their values. The empty string also
 * stands for a pair that isn't chosen yet: `second` and `joined` turn it into an empty text.
 */
export const emptyCustomer = () => Object.fromEntries(Object.keys(messages).map((name) => [name, ''])) as FlatCustomer

/**
 * An empty number passes here, so that it gets the message of the required rule and not this one
 * too.
 */
const phoneTest: Rule = {
  validator: (phone) => !phone || checkPhone(String(phone)),
  message: '手机号码不正确',
  trigger: ['change', 'blur'],
}
/**
 * The phone gets two rules, the required one first; the other fields get the required one alone.
 */
export const customerRules: Rules = Object.fromEntries(
  Object.entries(messages).map(([name, message]) => [
    name,
    [{ required: true, message, trigger: 'blur', show: true }, ...(name === 'phone' ? [phoneTest] : [])],
  ]),
)

export interface DemandChoices {
  way: readonly Option[]
  type: readonly Option[]
}
/**
 * `blocks`, `detailFields` and the unit price row compare these exact words, so a changed word
 * must be changed there too.
 */
export const usualChoices: DemandChoices = { way: labels('买二手 租赁'), type: labels('住宅 商铺 写字楼') }

/**
 * The names cross: `way` fills the field `type`, and `type` fills the field `property`.
 * `requestOf` crosses them back when it sends `form.type` as `way`.
 */
export const choiceFields = ({ way, type }: DemandChoices): FieldRecord[] => [
  { type: 'radio', name: 'type', label: '需求类型', option: way },
  { type: 'radio', name: 'property', label: '需求物业', option: type },
]

/**
 * Here the first column matters, unlike in `wheels` with a lone title. So the pair is joined:
 * shown as "网络端口/同城", sent as "网络端口-同城".
 */
const sources = grouped({
  人际开发: labels('老客户 转介绍 物业开发 保安开发 内部员工 社区服务'),
  实体开发: labels('店面接待 社区开发'),
  网络端口: labels('同城 安居客 小鱼网 其他网络'),
})
const unitPrices = wheels(
  '价格区间',
  '1-90元/平/月 90-120元/平/月 120-150元/平/月 150-210元/平/月 210-270元/平/月 270-360元/平/月 360-1000元/平/月',
)
const typed = (name: string, label: string): FieldRecord => ({ type: 'text', name, label, maxlength: 50 })

export const DEMAND_HEADING = 'demand-heading'

/**
 * `show` of the unit price is worked out when the rows are built, so they must be built again
 * after `form.property` changes.
 */
export const customerFields = (form: FlatCustomer, choices: DemandChoices, extras: boolean): FieldRecord[] => [
  extras ? { type: 'custom', widget: markRaw(ImportHeading), borderBottom: false } : heading('基本信息'),
  { ...typed('name', '姓名'), placeholder: '请输入业主姓名' },
  { type: 'radio', name: 'sex', label: '性别', option: labels('先生 女士') },
  { ...typed('phone', '手机'), placeholder: '请输入手机号码', phone: true, maxlength: 11 },
  { type: 'stars', name: 'source', label: '客户意愿' },
  pairField('stars', '委托来源', sources, { format: (pair: Pair) => joined(pair, '/') }),
  pairField('grouping', '客源分组', wheels('客源分组', '优质客户 一般客户 其他客户')),
  pairField('loan', '贷款情况', wheels('贷款情况', '无贷款 本市有 其他城市有')),
  band,
  { ...heading('需求信息'), id: DEMAND_HEADING, tip: extras ? '需求类型可多选' : undefined },
  ...choiceFields(choices),
  pairField('totalPrice', '心理总价', totalPrices, {
    ...afterProperty(form),
    // The suffix is for display. `requestOf` sends the bare second part, such as "50-100万".
    format: (pair: Pair) => `${second(pair)} (元)`,
  }),
  pairField('rent', '心理租金', rents, afterProperty(form)),
  pairField('unitPrice', '心理单价', unitPrices, { ...afterProperty(form), show: form.property !== '住宅' }),
  typed('objective', '目的'),
  typed('district', '商圈'),
  typed('residential', '小区'),
  typed('place', '工作地点'),
  pairField(
    'measure',
    '面积',
    wheels('面积', '1-50平 50-70平 70-90平 90-110平 110-130平 130-150平 150-200平 200平以上'),
  ),
  pairField('housewear', '居室', wheels('1居 2居 3居 4居 5居 5居以上', '1室 2室 3室 4室 5室 5室以上'), {
    format: joined,
  }),
]

/**
 * Translates the form's names into those of the request. The stars become a number, so an empty
 * `source` is sent as 0. A pair is reduced to its second part, except the source and the rooms,
 * which keep both.
 */
const requestOf = (form: FlatCustomer) => ({
  name: form.name,
  sex: form.sex,
  phone: form.phone,
  score: Number(form.source),
  from: joined(form.stars, '-'),
  group: second(form.grouping),
  loan: second(form.loan),
  address: form.place,
  way: form.type,
  type: form.property,
  total_price: second(form.totalPrice),
  rent: second(form.rent),
  unit_price: second(form.unitPrice),
  purpose: form.objective,
  business_district: form.district,
  community: form.residential,
  area: second(form.measure),
  room: joined(form.housewear, ' '),
})

export function useEntering(query: Query = {}): (form: FlatCustomer) => Promise<boolean> {
  const act = useAct()
  const { push, back, inUse } = usePage()
  // True between the server's answer and the success page: a tap in this second must not create another customer.
  let entered = false
  function openSuccess() {
    // Cleared first, on both ways out, so that a form that is still there afterwards can send
    // again.
    entered = false
    // If the user has opened another page meanwhile, that page stays open. The form below it closes, and the success
    // page doesn't open.
    if (!inUse()) return back()
    return push({ path: '/pages/mi/Customer/perfect', query })
  }
  return async (form) => {
    // The customer already exists, so this tap reports success without a second request.
    if (entered) return true
    // After a refusal `entered` stays false, and the user can try again.
    if (!(await act(() => clientEnter(requestOf(form)), { busy: '上传中', done: '创建成功', failed: '创建失败' })))
      return false
    entered = true
    setTimeout(openSuccess, 1000)
    return true
  }
}

/** Fields and rules for entering a customer. Those of a demand are in `demandRows.ts`. */
import { markRaw } from 'vue'
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rules } from '@/components/form/rules'
import { band, heading } from '@/components/form/sections'
import { useStore } from '@/store'
import { customerLists } from '@/tables/dictionary/customer'
import AddHeading from '../AddHeading.vue'
import { pairRow } from './demandRows'

export const basicFields: FieldRecord[] = [
  heading('客户信息'),
  { type: 'text', name: 'name', label: '姓名', clearable: true, maxlength: 30 },
  { type: 'radio', name: 'sex', label: '性别', option: customerLists.sex },
  { type: 'text', name: 'phone', label: '手机', phone: true, maxlength: 11, suffix: 'icon-enterin' },
  { type: 'stars', name: 'score', label: '客户意愿', count: 3 },
  { ...pairRow, name: 'from', label: '委托来源', options: customerLists.entrustList },
  { type: 'select', name: 'group', label: '客源分组', options: customerLists.customerGroup },
  {
    type: 'select',
    name: 'DKQK',
    label: '贷款情况',
    placeholder: '请选择客源贷款情况',
    options: customerLists.loansList,
    borderBottom: false,
  },
  band,
  {
    type: 'custom',
    name: 'demand',
    widget: markRaw(AddHeading),
    props: { heading: '需求信息', action: '添加需求' },
    borderBottom: false,
  },
]

const isDigits = (value: unknown) => /^\d+$/.test(String(value))

export const basicRules: Rules = {
  name: [
    {
      required: true,
      validator: (name) => Boolean(String(name).trim()),
      message: '客户姓名不能为空',
      trigger: 'blur',
      show: true,
    },
  ],
  sex: [{ required: true, message: '请选择男或女', trigger: 'change', show: true }],
  phone: [
    { required: true, message: '客户手机号码不能为空', trigger: 'blur', show: true },
    { validator: (phone) => String(phone).length === 11, message: '手机号的长度不对' },
    { validator: isDigits, message: '请输入正确的手机' },
    {
      validator: (phone) => phone !== useStore().user.userinfo?.phone,
      message: '不可将自己作为客户',
      trigger: ['change', 'blur'],
    },
  ],
  score: [{ validator: isDigits, message: '请选择你的客户意愿', trigger: 'change', show: true }],
  demand: [{ required: true, message: '客户需求不能为空' }],
}

/** Three forms that record a deal, each for a page of its own. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rule, Rules } from '@/components/form/rules'
import { band, heading } from '@/components/form/sections'
import type { Id } from '@/model/answer'
import { dealType, type Customer, type Deal } from '@/model/customer'
import { areaOf } from '@/model/houseFacts'
import { ownerOf } from '@/model/listingWork'
import type { Listing, ListingAnswer } from '@/model/room'
import type { AgencyMember } from '@/model/user'
import { formatDate } from '@/utils/formatDate'

export interface DealSheet<Values extends object = object> {
  /** The key under which unsent input is kept. It names the listing or cooperation but not the customer, so the input
   *  stays when the user chooses another customer. */
  about: string
  form: Values
  fields: FieldRecord[]
  rules: Rules
}

const needed = (message: string, type?: Rule['type']): Rule[] => [
  { required: true, type, message, show: true, trigger: ['blur', 'change'] },
]
const isAmount: Rule = {
  validator: (value) => /^(\d+\.?\d*|\.\d+)?$/.test(String(value ?? '')),
  message: '请输入正确的数字',
  trigger: 'blur',
}
const neededAmount = (message: string): Rule[] => [...needed(message), isAmount]

const amount = (label: string, name: string, suffix: string, show = true): FieldRecord => ({
  type: 'digit',
  label,
  name,
  suffix,
  show,
  maxlength: 20,
})
const contact = (label: string, userName?: string, phone?: string, show = true): FieldRecord => ({
  type: 'userPhone',
  label,
  userName,
  phone,
  show,
})
const period = (label: string, show: boolean): FieldRecord => ({
  type: 'dateChange',
  label,
  name: 'ZQ',
  show,
  check: ([from, to]: [string, string]) => (to < from ? '结束时间不能早于开始时间' : undefined),
})
const attachments = (label: string): FieldRecord => ({ type: 'upload', label, name: 'HTFJ', labelPosition: 'top' })

interface Parties {
  offer: ListingAnswer
  buyer?: { data: Customer; manage_user?: Partial<AgencyMember> }
  cooperate_uuid: string
  isMember: boolean
}

export function recordSheet({ offer, buyer, cooperate_uuid, isMember }: Parties) {
  const { data: listing, sales, user: keeper } = offer
  const owner = ownerOf(listing)
  const letting = listing.JYLX === '出租'
  const type = letting ? dealType.rent : dealType.sale
  const trades = [
    { name: '出售', value: dealType.sale },
    { name: '出租', value: dealType.rent },
  ]
  const blank = {
    CJRQ: '',
    CJZJ: '',
    ZQ: '',
    YJZE: '',
    real_kickback: '',
    FWF: '',
    CJDJ: '',
    ZJ: '',
    with_mechanism: '',
  }
  return {
    about: listing.uuid,
    form: {
      ...blank,
      type,
      type_flag: type,
      ershoufang: listing.uuid,
      room_id: sales.id,
      KY: buyer?.data.id ?? '',
      cooperate_uuid,
      sell_user: owner.name,
      buy_user: buyer?.data.name ?? '',
      area: areaOf(listing) ?? '',
      HTFJ: [],
    },
    fields: [
      heading('填写基本资料'),
      { type: 'date', label: '签约时间', name: 'CJRQ', placeholder: '请选择签约时间' },
      { type: 'radio', label: '交易类型', name: 'type', option: trades, readOnly: true },
      contact('卖方', owner.name, owner.phone),
      contact('维护人', keeper?.mechanism?.XM, keeper?.mechanism?.LXDH, isMember),
      { type: 'text', label: '买方', name: 'buy_user', maxlength: 20, show: !isMember },
      contact('买方', buyer?.data.name, buyer?.data.phone, isMember),
      contact('维护人', buyer?.manage_user?.XM, buyer?.manage_user?.LXDH, isMember),
      letting ? amount('成交租金', 'CJZJ', '元/月') : amount('成交总价', 'CJZJ', '万元'),
      amount('交易面积', 'area', 'm²'),
      period('合同周期', letting),
      amount('服务佣金', 'YJZE', '元'),
      amount('实收佣金', 'real_kickback', '元', isMember),
      amount('服务费', 'FWF', '元', isMember),
      amount('实收服务费', 'real_service_fee', '元', isMember),
      attachments('合同附件'),
    ],
    rules: {
      CJRQ: needed('签约时间不能为空'),
      CJZJ: neededAmount('成交总价不能为空'),
      area: neededAmount('成交面积不能为空'),
      YJZE: neededAmount('服务佣金不能为空'),
      real_kickback: neededAmount('实收佣金不能为空'),
      FWF: neededAmount('服务费不能为空'),
      real_service_fee: neededAmount('实收服务费不能为空'),
      HTFJ: needed('请上传合同附件', 'array'),
    },
  } satisfies DealSheet<Deal>
}

const spelled = (dates: string | string[]) =>
  [dates]
    .flat()
    .map((date) => formatDate(date, 'spelled'))
    .join('-')

export function simpleSheet({ uuid, LRLX, JYLX }: Listing, with_mechanism: Id) {
  const sale = JYLX === '出售'
  const type: 'CS' | 'CZ' = sale ? 'CS' : 'CZ'
  const blank = { CJSJ: '', CJZJ: '', CJDJ: '', ZQ: '', ZJ: '', FWF: '', KY: '' }
  return {
    about: uuid,
    form: { ...blank, type, ershoufang: uuid, with_mechanism, HTFJ: [] as string[] },
    fields: [
      heading('基本资料'),
      {
        type: 'date',
        label: '请选择成交日期',
        name: 'CJSJ',
        labelWidth: 120,
        placeholder: '请选择成交日期',
        format: spelled,
      },
      amount('成交总价', 'CJZJ', '万元', sale),
      amount('成交单价', 'CJDJ', '万元/m²', sale),
      { ...period('租期', !sale), placeholder: '请选择租期', format: spelled },
      amount('租金', 'ZJ', '月/元', !sale),
      amount('服务费', 'FWF', '元'),
      band,
      heading('上传材料'),
      attachments(`${LRLX}合同`),
    ],
    rules: {
      CJSJ: needed('成交日期不能为空'),
      CJZJ: neededAmount('成交总价不能为空'),
      CJDJ: neededAmount('成交单价不能为空'),
      ZQ: needed('租期不能为空'),
      ZJ: neededAmount('租金不能为空'),
      FWF: [isAmount],
      HTFJ: needed('合同附件不能为空'),
    },
  } satisfies DealSheet<Deal>
}

/** The record that `CooperatePanel` passes to the deal form. */
export interface CooperationDeal extends Pick<Listing, 'name' | 'cover' | 'JYLX'> {
  inviteUuid: string
  room_id: Id
  client_id: Id
  type?: 'room' | 'client'
}

export function cooperationSheet({ JYLX, inviteUuid, room_id, client_id }: CooperationDeal) {
  return {
    about: `${inviteUuid} ${room_id}`,
    form: { invite: inviteUuid, room_id, client_id, HTBH: '', HTJE: '', CJYJ: '', CJRQ: '' },
    fields: [
      heading('合同信息'),
      { type: 'text', label: '合同编号', name: 'HTBH', maxlength: 20 },
      amount('合同金额', 'HTJE', '元'),
      band,
      heading('成交信息'),
      JYLX === '出售' ? amount('买卖代理费', 'CJYJ', '万元') : amount('租赁服务费', 'CJYJ', '元'),
      { type: 'date', label: '成交时间', name: 'CJRQ', placeholder: '请选择成交日期' },
    ],
    rules: {
      HTBH: needed('请填写合同编号'),
      HTJE: neededAmount('请填写合同金额'),
      CJYJ: neededAmount('请填写成交佣金'),
      CJRQ: needed('请选择成交时间'),
    },
  } satisfies DealSheet
}

/** The rows and rules of the form for a contract. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rule, Rules } from '@/components/form/rules'
import { band, heading } from '@/components/form/sections'
import { contractUnitPrice, isSale, contractLabels } from '@/model/contract'
import { contractStatus, type Contract } from '@/model/customer'
import { ownerOf } from '@/model/listingWork'
import { contractStates } from '@/tables/status'
import { listFrom } from '@/utils/untrustedRecord'

export const draftOf = (contract: Contract): Contract => ({
  ...contract,
  ZQ: listFrom(contract.ZQ) as string[],
  HTFJ: [contract.HTFJ ?? []].flat(),
  CJDJ: contractUnitPrice(contract),
})

const contact = (label: string, userName?: string, phone?: string): FieldRecord => ({
  type: 'userPhone',
  label,
  userName,
  phone,
})
const amount = (name: string, label: string, suffix = '元'): FieldRecord => ({ type: 'digit', name, label, suffix })
const inOrder = ([from = '', to = '']: string[]) => (from <= to ? undefined : '结束时间不能早于开始时间')

export function contractFields(contract: Contract, editing: boolean): FieldRecord[] {
  const { roomInfo, kyInfo, sell_user, buy_user, status } = contract
  const owner = roomInfo?.hand_house && ownerOf(roomInfo.hand_house)
  const [keeper, adviser] = [roomInfo?.manage?.machanism_user, kyInfo?.manage?.machanism_user]
  const words = contractLabels(contract)
  return [
    heading('联系信息'),
    contact('卖方', owner?.name || sell_user, owner?.phone),
    contact('房源维护人', keeper?.XM, keeper?.LXDH),
    contact('买方', kyInfo?.name ?? buy_user, kyInfo?.phone),
    contact('客源维护人', adviser?.XM, adviser?.LXDH),
    band,
    heading('合同信息'),
    { type: 'radio', name: 'status', label: '合同状态', option: contractStates, row: 3 },
    { type: 'text', name: 'lose_efficacy', label: '失效原因', show: Number(status) === contractStatus.void },
    amount('CJZJ', words.sum, words.unit),
    amount('area', '交易面积', 'm²'),
    { ...amount('CJDJ', '成交单价', words.perArea), show: !editing },
    { type: 'dateChange', name: 'ZQ', label: '合同周期', show: !isSale(contract), check: inOrder },
    amount('YJZE', '服务佣金'),
    amount('real_kickback', '实收佣金'),
    amount('FWF', '服务费'),
    amount('real_service_fee', '实收服务费'),
    { type: 'upload', name: 'HTFJ', label: '合同附件', labelPosition: 'top' },
  ]
}

const given = (message: string): Rule => ({ required: true, message, trigger: ['blur', 'change'], show: true })
const figure = (message: string): Rule[] => [
  given(message),
  { type: 'number', min: 0, message: '请输入正确的数字', trigger: 'blur' },
]

export const contractRules: Rules = {
  CJZJ: figure('成交总价不能为空'),
  area: figure('成交面积不能为空'),
  ZQ: [{ ...given('合同周期不能为空'), trigger: 'change' }],
  YJZE: figure('服务佣金不能为空'),
  real_kickback: figure('实收佣金不能为空'),
  FWF: figure('服务费不能为空'),
  real_service_fee: figure('实收服务费不能为空'),
  HTFJ: [given('请上传合同附件')],
}

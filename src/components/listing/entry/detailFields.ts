/** The fields of the form for a listing's details. Fields that the entry form (`entryFields.ts`) has, too, are mostly
 *  read-only here. */
import { withUnit } from '@/components/detail/facts'
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rules } from '@/components/form/rules'
import { band, heading } from '@/components/form/sections'
import type { Id } from '@/model/answer'
import { registrationText } from '@/model/houseDetails'
import { isHome } from '@/model/houseFacts'
import { isSale, priceLabel, priceField, type ListingKind } from '@/model/listingEntry'
import type { AgentReview, Listing } from '@/model/room'
import { roomLists as lists } from '@/tables/dictionary/room'
import { labels } from '@/tables/labels'
import {
  amount,
  date,
  decimal,
  textField,
  listingFields,
  singleChoice,
  photos,
  runTogether,
  section,
  multipleChoice,
  onlyIf,
  wholeNumber,
} from './fields'

const counted = (most: number, unit: string) =>
  labels(Array.from({ length: most }, (_, at) => `${at + 1}${unit}`).join(' '))
const increases = counted(9, '增')
const rentGrowthFrequencyList = counted(36, '个月').map((months) => ({ ...months, children: increases }))

export interface DetailView {
  listing: Listing
  editing: boolean
  withOwner: boolean
  withAgents: boolean
  salesId: Id
  review?: AgentReview
}

const radio = (label: string, name: string, choices: string): FieldRecord => ({
  type: 'radio',
  label,
  name,
  option: labels(choices),
})
const heldFor: FieldRecord = { type: 'selectSFMN', label: '是否满N', name: 'SFMN' }

/** Fields that only some kinds of listings have, by their place in the form. */
type Terms = Partial<Record<'owner' | 'price' | 'more', FieldRecord[]>>

const homeSale = (either: typeof radio): Terms => ({
  owner: [
    singleChoice('售房原因', 'SFYY', lists.sellReasonList),
    singleChoice('户口情况', 'HKQK', lists.householdSituation),
    either('抵押情况', 'DYQK', '有 无'),
    either('是否随时可签', 'SFSHKQ', '随时可签 非随时可签'),
    singleChoice('期望出售周期', 'QWCSZQ', lists.sellCycleList),
    ...ownership(either),
    singleChoice('婚姻状况', 'HYZK', lists.maritalStatusList),
    either('是否合同房', 'SFHTF', '合同房 非合同房'),
    either('是否限售', 'SFXS', '限售 非限售'),
  ],
  price: [
    either('是否唯一', 'SFWY', '唯一 不唯一'),
    singleChoice('付款方式', 'FKFS', lists.paymentMethodList),
    radio('是否限购', 'SFXG', '限购 不限购'),
    decimal('原购价格', 'YGJG', '万元'),
    decimal('过户指导价', 'GHZDJ', '元/㎡'),
    either('是否提供原始税票', 'SFTGYSSP', '提供 不提供'),
  ],
  more: [
    ...section('特色信息'),
    either('有无车位', 'YWCW', '有车位 无车位'),
    either('学区名额', 'XQME', '有学区名额 无学区名额'),
    date('交房日期', 'JFRQ'),
    either('房屋格局', 'FWGJ', '格局无变动 格局有变动'),
    date('装修日期', 'ZXRQ'),
    decimal('赠送面积', 'ZSMJ', '㎡'),
    decimal('产权面积', 'CQMJ', '㎡'),
    decimal('套内面积', 'TNMJ', '㎡'),
    heldFor,
    singleChoice('交易权属', 'JYQS', lists.transactionOwnershipList),
    singleChoice('房屋用途', 'FWYT', lists.housePurposeList),
    either('改造情况', 'GZQK', '有改造 无改造'),
    either('赠送情况', 'ZSXQ', '有赠送 无赠送'),
  ],
})

const ownership = (either: typeof radio) => [
  either('产权是否共有', 'CQSFGY', '共有产权 非共有产权'),
  either('联系人是否为业主', 'LXRSFWYZ', '业主 不是业主'),
]

const homeLease = (either: typeof radio): Terms => ({
  owner: [
    ...section('出租信息'),
    singleChoice('租期要求', 'ZQYQ', lists.leaseTermRequirementList),
    singleChoice('租赁方式', 'ZLYQ', labels('整租 合租')),
    singleChoice('租客要求', 'ZKYQ', lists.tenantRequirementsList),
    singleChoice('出租原因', 'CZYY', labels('房子闲置 回收资金 其它')),
    ...ownership(either),
  ],
  price: [
    either('是否首次出租', 'SFSCCZ', '是首次 不是首次'),
    radio('业主承担佣金', 'YZCDYJ', '承担 不承担'),
    singleChoice('付款方式', 'FKFS', labels('押一付一 押一付三 半年付 年付')),
    decimal('业主底价', 'YZDJ', '元/月'),
  ],
  more: [
    ...section('房屋配置'),
    singleChoice('钥匙情况', 'YSQK', lists.keySituationList),
    multipleChoice('房屋设施', 'FWSS', lists.housingFacilitiesList),
    singleChoice('房屋格局', 'FWGJ', labels('格局无变动 格局有变动')),
    multipleChoice('家具', 'JJ', lists.furnitureList),
    multipleChoice('家电', 'JD', lists.homeElectric),
    wholeNumber('装修年份', 'ZXNF', '年'),
    either('有无车位', 'YWCW', '有车位 无车位'),
    ...section('其他信息'),
    textField('挂牌时间', 'created_at', { readOnly: true }),
    wholeNumber('委托次数', 'WTCS'),
    heldFor,
  ],
})

const businessSale = (either: typeof radio): Terms => ({
  more: [
    ...section('更多信息'),
    date('房本登记日期', 'FBDJRQ'),
    date('契税票日期', 'QSPRQ'),
    date('购房合同签约时间', 'GFHTQDSJ'),
    decimal('原成交价', 'YCJJ', '万元'),
    singleChoice('产权结构', 'CQJG', lists.propertyRightsStructureList),
    either('抵押情况', 'DYQK', '有 无'),
    date('交房可用时间', 'JFKYSJ'),
    singleChoice('现有租赁情况', 'XYZLSJ', labels('有租约，清退后转让 有租约，带租约转让 无租约')),
  ],
})

const businessLease = (): Terms => ({
  more: [
    ...section('更多信息'),
    { ...decimal('押金', 'YJ', '元'), help: '注：押金是按照月租金的倍数或固定多少押金来选择' },
    { ...wholeNumber('缴租频率', 'JZPL', '个月'), help: '注：承租人需（）个月价一次房租（月，仅限自然数）' },
    wholeNumber('最短租期', 'ZDZQ', '个月'),
    wholeNumber('最长租期', 'ZCZQ', '个月'),
    date('起租时间', 'QZSJ'),
    singleChoice('租金年增长频率', 'ZJNZZPL', rentGrowthFrequencyList, runTogether(2)),
    // At this width the label breaks between its words.
    { ...decimal('租金年增长固定金额', 'ZJNZCGDJE', '元'), labelWidth: 80 },
    wholeNumber('装修免租期', 'ZXMZQ', '天'),
    singleChoice('转让费情况', 'ZRFQK', lists.TrransferFeeList),
    decimal('具体金额', 'JTJE', '元'),
  ],
})

const hasFixedPrice = (kind: ListingKind) => !isHome(kind) && !isSale(kind)

export function detailFields({ listing, editing, withOwner, withAgents, salesId, review }: DetailView): FieldRecord[] {
  const [shared, home, sale] = [listingFields(listing), isHome(listing), isSale(listing)]
  const termsOf = home ? (sale ? homeSale : homeLease) : sale ? businessSale : businessLease
  const { owner = [], price = [], more = [] } = termsOf(editing ? radio : (label, name) => textField(label, name))
  // The colour marks fields that can't be changed here.
  const color = editing ? 'var(--q-link)' : undefined
  const fixed = (...fields: FieldRecord[]) =>
    fields.map((field) => ({ ...field, readOnly: true, color, help: undefined }))

  const facts = listing.business?.business_info ?? listing
  const door = String(facts.XXDZ ?? '')
    .split('-')
    .map((part, at) => withUnit(part, ['单元', '层', '号'][at]))
  const reviewRow: FieldRecord = {
    type: 'selectPath',
    label: '房源点评',
    path: `/pages/house/evaluate/evaluate?id=${salesId}`,
    keyName: 'selling_points',
    keyValue: 'selling_points',
    value: review,
    show: sale,
  }
  return [
    heading('房源标题'),
    ...fixed(shared.title),
    shared.tags,
    ...onlyIf(withOwner || (home && sale), ...section('业主信息')),
    ...onlyIf(
      withOwner,
      ...fixed(shared.owner, shared.phone, shared.landline, {
        ...shared.card,
        label: '业主身份证照片正、反面',
        isTip: false,
      }),
    ),
    ...owner,
    ...section('物业地址'),
    ...fixed(
      photos('不动产权证/购房合同/抵押合同', 'WYDZ', 1, { show: withOwner }),
      { ...shared.community, value: { LPMC: listing.room?.LPMC } },
      shared.building,
      { type: 'text', label: '详细地址', value: door.join('') },
    ),
    ...section('价格信息'),
    ...(hasFixedPrice(listing) ? fixed(shared.price) : [shared.price]),
    ...fixed(decimal('单价', 'unitPrice', sale ? '元/平' : '元/平/天')),
    ...price,
    ...section('房源信息'),
    ...fixed(
      { ...shared.area, suffixColor: color },
      shared.toward,
      shared.layout,
      shared.fitOut,
      { type: 'text', label: '可否注册公司', value: registrationText(facts.KFZCGS), show: !home },
      ...shared.premises,
      shared.viewing,
      shared.source,
    ),
    ...(home ? [...more, reviewRow] : [reviewRow, ...more]),
    ...onlyIf(withAgents, band, {
      type: 'addAgent',
      label: '添加机构经纪人',
      name: 'economic_man',
      help: '注：房源维护人默认为第一顺位经纪人',
    }),
    textField('我的身份', 'WDSF', { readOnly: true, show: home }),
  ]
}

/** For fields that can't be changed here: shows the required mark and checks nothing. */
const marked = [{ show: true }]
export const detailRules = (kind: ListingKind): Rules => ({
  YZXM: marked,
  YZSJ: marked,
  SJ: marked,
  YZSFZ: marked,
  ...(!hasFixedPrice(kind) && { [priceField(kind)]: amount(`请输入${priceLabel(kind)}`) }),
})

/** The fields of a customer's demand, with their labels and choices. */
import type { Demand } from '../model/customer'
import { customerLists as lists } from './dictionary/customer'
import type { DictEntry } from './types'

type Entries = readonly DictEntry[]
type Test = (demand: Demand) => boolean

export interface DemandField {
  key: string
  label: string
  /**
   * Either one list for all demands, or lists by the property type in `FWLX`. A type without a
   * list of its own gets no choices, see `entriesOf`.
   */
  list?: Entries | Partial<Record<Demand['FWLX'], Entries>>
  unit?: string
  placeholder?: string
  /** The message while the field is empty. */
  required?: string
  /** Shows the mark of a required field, even without `required`. */
  marked?: boolean
  /** Which demands have the field. Without this all have it. */
  offered?: Test
  /** Shown only after the customer has been saved. */
  later?: boolean
}

const rents: Test = ({ GMLX }) => GMLX === '租赁'
/**
 * True for whatever isn't 租赁, so for 买二手 and 买新房 alike.
 */
const buys: Test = (demand) => !rents(demand)
const home: Test = ({ FWLX }) => FWLX === '住宅'
const shop: Test = ({ FWLX }) => FWLX === '商铺'
const office: Test = ({ FWLX }) => FWLX === '写字楼'
const buysHome: Test = (demand) => buys(demand) && home(demand)
const rentsHome: Test = (demand) => rents(demand) && home(demand)
/**
 * False only for a rented home. Rented shops and offices pass too, so after saving they have 首付,
 * 月供 and 付款方式 like a purchase.
 */
const financed: Test = (demand) => !rentsHome(demand)

/**
 * Builds a field that stays hidden until the customer is saved. It takes no unit, placeholder or
 * mark, so entries that need one spread the result and add it.
 */
const later = (key: string, label: string, list?: DemandField['list'], offered?: Test): DemandField => ({
  key,
  label,
  list,
  offered,
  later: true,
})

/** In the order of the form. */
export const demandFields: readonly DemandField[] = [
  { key: 'GFMD', label: '购房目的', list: lists.objectiveList, offered: buysHome },
  {
    key: 'XLZJ_ZONG',
    label: '心理总价',
    list: lists.totalPriceList,
    unit: '万',
    required: '请选择你的心理总价',
    offered: buys,
  },
  {
    key: 'XLZJ_ZU',
    label: '心理租金',
    list: { 住宅: lists.rentListZZ, 商铺: lists.rentListSP, 写字楼: lists.rentListXZL },
    unit: '元/月',
    required: '请选择你的心理租金',
    offered: rents,
  },
  {
    key: 'XLDJ',
    label: '心理单价',
    list: { 商铺: lists.monovalentListSP, 写字楼: lists.monovalentListXZL },
    unit: '元/㎡/月',
    required: '请选择你的心理单价',
    // Matches the lists above, which have no entry for 住宅: a rented home is asked for its total
    // rent only.
    offered: (demand) => rents(demand) && !home(demand),
  },
  later('SF', '首付', lists.downPaymentsList, financed),
  { ...later('YG', '月供', lists.monthlySupply, financed), unit: '元' },
  later('FKFS', '付款方式', lists.paymentMethod, financed),
  {
    key: 'MJ',
    label: '面积',
    list: { 住宅: lists.areaListZZ, 商铺: lists.areaListSP, 写字楼: lists.areaListXZL },
    unit: '㎡',
    required: '请选择你的面积',
  },
  { key: 'JS', label: '居室', list: lists.roomList, required: '请选择你的居室', offered: home },
  later('ZX', '装修', lists.renovationList),
  later('CX', '朝向', lists.towardList),
  later('LC', '楼层', lists.floorList),
  later('LL', '楼龄', lists.buildingAgeList),
  { key: 'SQ', label: '区域' },
  { key: 'XQ', label: '小区', placeholder: '请选择小区' },
  { key: 'GZDD', label: '工作地点' },
  later('YT', '用途', lists.useToList, (demand) => demand.GMLX === '买二手' && !office(demand)),
  later('GFZZ', '购房资质', lists.GFZZ, buysHome),
  { ...later('RZSJ', '入住时间', undefined, rentsHome), placeholder: '请选择入驻时间' },
  later('ZQ', '租期', lists.leaseTermList, rentsHome),
  { ...later('SPLX', '商铺类型', lists.storeTypeList, shop), marked: true },
  { ...later('SPYT', '商铺业态', lists.storeFormatList, shop), marked: true },
  later('FSSS', '附属设施', lists.ancillaryfacilitiesList, shop),
  later(
    'QTXQ',
    '其他需求',
    { 住宅: lists.otherRequirementsList, 商铺: lists.otherRequirementsList2 },
    (demand) => shop(demand) || rentsHome(demand),
  ),
  later('FJ', '房间', lists.houseList, office),
  later('QJXQ', '区域详情', lists.areaInfoList, office),
  later('LDXQ', '楼栋详情', lists.buildingDetailsList, office),
  later('DZ', '大宗', lists.DZ, office),
]

/**
 * Keeps the order of `demandFields`. A field must pass both tests: the customer is saved or the
 * field isn't `later`, and `offered`, if present, accepts the demand. An unsaved demand for 租赁 and
 * 住宅 gets XLZJ_ZU, MJ, JS, SQ, XQ and GZDD.
 */
export const offeredFields = (demand: Demand, saved: boolean, fields = demandFields): DemandField[] =>
  fields.filter((field) => (saved || !field.later) && (field.offered?.(demand) ?? true))

/**
 * Only an array has `length`, which tells a plain list from lists by property type. For MJ and 商铺
 * the result is `areaListSP`. A field without a list, or without one for this type, gives an empty
 * array, so callers needn't check for undefined.
 */
export const entriesOf = ({ list = [] }: DemandField, { FWLX }: Demand): Entries =>
  'length' in list ? list : (list[FWLX] ?? [])

/**
 * The same key `XQ` serves both cases. Only the label differs for new buildings.
 */
export const labelOf = ({ key, label }: DemandField, { GMLX }: Demand): string =>
  key === 'XQ' && GMLX === '买新房' ? '新房小区' : label

/**
 * Sets every field to an empty string, even those not offered for this demand, so that all keys
 * exist when the type changes later. The spread comes last: a field with the key `GMLX` or `FWLX`
 * in `demandFields` would blank the argument.
 */
export const newDemand = (GMLX: Demand['GMLX'], FWLX: Demand['FWLX']): Demand => ({
  GMLX,
  FWLX,
  ...Object.fromEntries(demandFields.map(({ key }) => [key, ''])),
})

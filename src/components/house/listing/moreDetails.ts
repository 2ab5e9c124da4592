/** The details of a listing that everybody may see, as rows of a read-only form. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Option } from '@/components/form/types'
import { buildingOf, registrationText, flatListing, holdingPeriod } from '@/model/houseDetails'
import { formatOnePrice, isHome } from '@/model/houseFacts'
import type { Listing } from '@/model/room'
import { roomLists as lists } from '@/tables/dictionary/room'
import { labels } from '@/tables/labels'

const names = (text: unknown) =>
  String(text ?? '')
    .split(/[,、]/)
    .filter(Boolean)

export function getFormData(listing: Listing): Listing {
  const flat = flatListing(listing)
  const unitPrice = formatOnePrice(listing)
  if (isHome(listing)) {
    const { SFYDT = flat.SFYDT, JCND = flat.JCND } = buildingOf(listing)
    return { ...flat, unitPrice, SFYDT, JCND, FWSS: names(flat.FWSS) }
  }
  const [heldSince] = [flat.FBDJRQ, flat.QSPRQ].filter(Boolean).map(String).toSorted()
  return {
    ...flat,
    unitPrice,
    YT: names(flat.YT),
    KFZCGS: registrationText(flat.KFZCGS),
    SFMN: heldSince ? holdingPeriod(heldSince) : '',
  }
}

const text: FieldRecord = { type: 'text' }
const wide: FieldRecord = { type: 'text', labelWidth: 100 }
const date: FieldRecord = { type: 'date' }
const digit = (suffix: string): FieldRecord => ({ type: 'digit', suffix })
const number = (suffix: string): FieldRecord => ({ type: 'number', suffix })
const select = (options: readonly Option[]): FieldRecord => ({ type: 'select', options })
const several = (options: readonly Option[]): FieldRecord => ({ type: 'selectChange', options })

export function detailFields(form: Listing): FieldRecord[] {
  const home = isHome(form)
  const [shop, office] = [form.LRLX === '商铺', form.LRLX === '写字楼']
  const [sale, rental] = [form.JYLX === '出售', form.JYLX === '出租']
  const [homeSale, homeRental, businessSale, businessRental] = [
    home && sale,
    home && rental,
    !home && sale,
    !home && rental,
  ]

  const always = (label: string, name: string, widget: FieldRecord, show = true): FieldRecord[] =>
    show ? [{ ...widget, label, name }] : []
  const ifSet: typeof always = (label, name, widget, show = true) =>
    always(label, name, widget, show && !['', '0'].includes(String(form[name] ?? '')))

  return [
    always('小区', 'with_room', { type: 'selectPath', value: form.room, keyName: 'LPMC', keyValue: 'id' }),
    always('售价', 'SJ', digit('万元'), homeSale),
    always('租金', 'ZJ', digit('元/月'), homeRental),
    always('售价', 'SJ_price', digit('万元'), businessSale),
    always('租金', 'ZJ_price', digit('元/月'), businessRental),
    always('单价', 'unitPrice', form.unitPrice === '-' ? text : digit('元/平'), sale),
    ifSet('付款方式', 'FKFS', text, homeRental),
    always('面积', 'MJ', digit('㎡')),
    always('朝向', 'CX', select(lists.towardList), home),
    always('户型', 'HX', { ...select(lists.unitTypeList), column: 3, selectValue: 1, selectName: 0 }, home),
    always('装修', 'ZX', select(lists.renovationList), home),
    ifSet('房屋设施', 'FWSS', several(lists.housingFacilitiesList), homeRental),
    ifSet('房屋格局', 'FWGJ', select(labels('格局无变动 格局有变动')), homeRental),
    ifSet('家具', 'JJ', { ...text, textEmphasis: true }, homeRental),
    ifSet('家电', 'JD', { ...text, textEmphasis: true }, homeRental),
    ifSet('装修年份', 'ZXNF', number('年'), homeRental),
    ifSet('可否注册公司', 'KFZCGS', wide, !home),
    ifSet('物业类型', 'WYZT', select(lists.propertyTypeList), !home),
    ifSet('业态', 'YT', several(lists.storeFormatList), shop),
    always('隔间数量', 'GJSL', select(labels('0 1 2 3 4 5及以上')), office),
    always('老板间数量', 'LBJSL', select(labels('0 1 2 3及以上')), office),
    always('会议室数量', 'HYSSL', select(labels('0 1 2及以上')), office),
    ifSet('停车位类型', 'TCWLX', select(lists.stopTypeList), !home),
    always('装修情况', 'ZXQK', text, !home),
    ifSet('有无车位', 'YWCW', text, home),
    ifSet('学区名额', 'XQME', text, homeSale),
    ifSet('交房日期', 'JFRQ', date, homeSale),
    ifSet('房屋格局', 'FWGJ', text, homeSale),
    ifSet('装修日期', 'ZXRQ', date, homeSale),
    ifSet('赠送面积', 'ZSMJ', digit('㎡'), homeSale),
    ifSet('套内面积', 'TNMJ', digit('㎡'), homeSale),
    ifSet('是否满N', 'SFMN', { type: 'selectSFMN' }, home),
    ifSet('房屋用途', 'FWYT', select(lists.housePurposeList), homeSale),
    ifSet('改造情况', 'GZQK', text, homeSale),
    ifSet('赠送情况', 'ZSXQ', text, homeSale),
    ifSet('是否首次出租', 'SFSCCZ', wide, homeRental),
    ifSet('是否有电梯', 'SFYDT', wide, home),
    ifSet('年代', 'JCND', wide, home),
    ifSet('租客要求', 'ZKYQ', select(lists.tenantRequirementsList), homeRental),
    ifSet('租期要求', 'ZQYQ', select(lists.leaseTermRequirementList), homeRental),
    ifSet('家具情况', 'JJQK', select(lists.furnitureSituationList), !home),
    ifSet('产权结构', 'CQJG', select(lists.propertyRightsStructureList), businessSale),
    ifSet('抵押情况', 'DYQK', text, businessSale),
    ifSet('是否满N', 'SFMN', text, businessSale),
    ifSet(
      '现有租赁情况',
      'XYZLSJ',
      { ...select(labels('有租约，清退后转让 有租约，带租约转让 无租约')), labelWidth: 100 },
      businessSale,
    ),
    ifSet('押金', 'YJ', digit('元'), businessRental),
    ifSet('缴租频率', 'JZPL', number('个月'), businessRental),
    ifSet('最短租期', 'ZDZQ', number('个月'), businessRental),
    ifSet('最长租期', 'ZCZQ', number('个月'), businessRental),
    ifSet('起租时间', 'QZSJ', date, businessRental),
    ifSet('装修免租期', 'ZXMZQ', number('天'), businessRental),
    ifSet('转让费情况', 'ZRFQK', select(lists.TrransferFeeList), businessRental),
    always('挂牌时间', 'created_at', date),
    ifSet('房源编码', 'YFYM', text),
  ].flat()
}

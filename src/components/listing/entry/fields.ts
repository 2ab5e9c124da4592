/** Fields and rules, and functions that make them, for the forms about listings and for valuing homes. */
import type { FieldRecord, FieldType } from '@/components/form/fieldRecord'
import type { Rule } from '@/components/form/rules'
import { band, heading } from '@/components/form/sections'
import type { Option } from '@/components/form/types'
import { isHome } from '@/model/houseFacts'
import {
  isAmount,
  isSale,
  LONGEST_TITLE,
  ownerFields,
  priceLabel,
  priceField,
  type ListingKind,
} from '@/model/listingEntry'
import { roomLists as lists } from '@/tables/dictionary/room'
import { labels } from '@/tables/labels'

type More = Partial<FieldRecord>

const widget =
  (type: FieldType) =>
  (label: string, name: string, more: More = {}): FieldRecord => ({ type, label, name, ...more })
const picker =
  (type: FieldType) =>
  (label: string, name: string, options: readonly Option[], more: More = {}) =>
    widget(type)(label, name, { options, ...more })

export const textField = widget('text')
export const date = widget('date')
export const wholeNumber = (label: string, name: string, suffix?: string) => widget('number')(label, name, { suffix })
export const decimal = (label: string, name: string, suffix: string) => widget('digit')(label, name, { suffix })
export const singleChoice = picker('select')
export const multipleChoice = picker('selectChange')
export const photos = (label: string, name: string, max: number, more: More = {}) =>
  widget('uploadImage')(label, name, { max, size: 15, labelPosition: 'top', ...more })
export const note = (label: string): FieldRecord => ({ type: 'tip', label, borderBottom: false })
/** For a picker with `column` columns. The choices are stored and shown as one text without separators. */
export const runTogether = (column: number): More => ({ column, selectValue: 1, selectName: 0 })

export const section = (label: string, tip?: string): FieldRecord[] => [
  band,
  heading(label, { tip, tipPosition: 'bottom' }),
]
export const onlyIf = (shown: boolean, ...fields: FieldRecord[]) => (shown ? fields : [])

export const needed = (message: string, more: Rule = {}): Rule[] => [
  { required: true, show: true, message, trigger: ['blur', 'change'], ...more },
]
export const amount = (message: string) => needed(message, { validator: isAmount })

export const communityField = (name: string): FieldRecord => ({
  type: 'selectPath',
  label: '楼盘',
  name,
  path: '/pages/house/selectCommunity/selectCommunity',
  keyName: 'LPMC',
  keyValue: 'id',
})

export const titleLimit = { maxlength: LONGEST_TITLE, help: `不超过${LONGEST_TITLE}个字` }

export function listingFields(kind: ListingKind) {
  const [home, sale, owner] = [isHome(kind), isSale(kind), ownerFields(kind)]
  return {
    title: textField('标题', 'name', { placeholder: '请输入房源亮点', ...titleLimit }),
    tags: multipleChoice('标签', 'BQ', sale ? lists.labelSellList : lists.labelLeaseList, { placeholder: '请选择' }),
    owner: textField('姓名', owner.name),
    phone: { ...wholeNumber('手机', owner.phone), phone: true, maxlength: 11 },
    landline: textField('座机', 'ZJ', { show: !home }),
    card: widget('idCard')('上传业主身份证照片正、反面', 'YZSFZ', { labelPosition: 'top' }),
    community: communityField('with_room'),
    building: wholeNumber('楼栋', 'with_building'),
    price: decimal(priceLabel(kind), priceField(kind), sale ? '万元' : '元/月'),
    area: decimal('面积', 'MJ', '㎡'),
    layout: singleChoice('户型', 'HX', lists.unitTypeList, { ...runTogether(3), show: home }),
    toward: singleChoice('朝向', 'CX', lists.towardList, { show: home }),
    fitOut: singleChoice('装修', 'ZX', lists.renovationList, { show: home }),
    premises: onlyIf(
      !home,
      singleChoice('物业类型', 'WYZT', lists.propertyTypeList),
      ...onlyIf(
        kind.LRLX === '写字楼',
        singleChoice('隔间数量', 'GJSL', labels('0 1 2 3 4 5及以上')),
        singleChoice('老板间数量', 'LBJSL', labels('0 1 2 3及以上')),
        singleChoice('会议室数量', 'HYSSL', labels('0 1 2及以上')),
      ),
      multipleChoice('业态', 'YT', lists.storeFormatList, { show: kind.LRLX === '商铺' }),
      singleChoice('停车位类型', 'TCWLX', lists.stopTypeList),
      singleChoice('装修情况', 'ZXQK', lists.renovationList),
      singleChoice('家具情况', 'JJQK', lists.furnitureSituationList),
    ),
    viewing:
      home && !sale
        ? widget('selectKFSJ')('可入住时间', 'KFSJ')
        : singleChoice('看房时间', 'KFSJ', lists.openHomeTimeList),
    source: singleChoice('委托来源', 'WTLY', lists.entrustList, { column: 2 }),
  }
}

/** The name on an identity card, as the server has read it from the front side. */
export const recognisedName = (front: unknown) => (front as { data?: { name?: string } }).data?.name

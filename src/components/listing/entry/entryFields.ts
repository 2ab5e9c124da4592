/** The fields and rules of the form for a listing's main facts. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rules } from '@/components/form/rules'
import { heading } from '@/components/form/sections'
import { isHome } from '@/model/houseFacts'
import { FLOOR_TOO_HIGH, isAboveTop, ownerFields, priceLabel, priceField, type ListingKind } from '@/model/listingEntry'
import { roomLists } from '@/tables/dictionary/room'
import { labels } from '@/tables/labels'
import { amount, textField, listingFields, needed, note, singleChoice, photos, section, wholeNumber } from './fields'

const registration = [
  { name: '可注册', value: '0' },
  { name: '不可注册', value: '1' },
]

export function entryFields(kind: ListingKind): FieldRecord[] {
  const [shared, home] = [listingFields(kind), isHome(kind)]
  return [
    heading('房源标题'),
    shared.title,
    shared.tags,
    photos('封面图', 'cover', 1, { labelPosition: 'left' }),
    ...section('业主信息'),
    shared.owner,
    { ...shared.phone, suffix: 'icon-enterin' },
    shared.landline,
    shared.card,
    { type: 'addContacts', label: '添加联系人', name: ownerFields(kind).contacts },
    ...section('物业地址', '录入地址标准：与产权地址或实际物理地址一致'),
    photos('上传凭证', 'WYDZ', 1, { help: '说明：不动产权证/购房合同/抵押合同 三选一' }),
    shared.community,
    textField('房源编码', 'YFYM', {
      help: '房源编码没准备好？先保存表单，提交前再输入。编码在当地的房源核验平台办理核验后获得',
    }),
    shared.building,
    wholeNumber('总楼层', 'ZLC'),
    // Unit, floor and door are stored with this sign between them.
    textField('单元号', 'unit', { omits: '-' }),
    wholeNumber('楼层', 'louceng'),
    wholeNumber('门牌', 'mengpai'),
    { type: 'community', borderBottom: false },
    ...section('价格信息'),
    shared.price,
    ...section('房源信息'),
    shared.area,
    { type: 'radio', label: '可否注册公司', name: 'KFZCGS', option: registration, show: !home },
    ...shared.premises,
    shared.layout,
    shared.toward,
    shared.fitOut,
    shared.viewing,
    shared.source,
    singleChoice('房屋现状', 'FWXZ', roomLists.housesStatusList, { show: home }),
    ...section('添加照片'),
    photos('室内图', 'SNT', 100, { help: '请上传以下任意照片，入户、客厅、卧室、卫生间等' }),
    photos('户型图', 'HXT', 3, { help: '请上传户型图，该项最多三张' }),
    photos('室外图', 'SWT', 3),
    note('①请勿上传带有水印、马赛克或其他网站logo的图片。\n②请勿上传带有人物、联系方式、或与房源无关的图片。'),
    {
      type: 'radio',
      label: '我的身份',
      name: 'WDSF',
      option: labels('机构 业主 业主亲属/朋友'),
      labelPosition: 'top',
      show: home,
    },
  ]
}

const messages = {
  cover: '请上传封面图',
  YZSFZ: '请上传身份证正、反面',
  WYDZ: '请上传凭证',
  with_room: '请选择楼盘',
  with_building: '请输入楼栋',
  ZLC: '请输入总楼层',
  unit: '请输入单元号',
  louceng: '请输入楼层',
  mengpai: '请输入门牌号',
  KFZCGS: '请选择是否可注册公司',
  WYZT: '请选择物业类型',
  GJSL: '请选择隔间数量',
  LBJSL: '请选择老板间数量',
  HYSSL: '请选择会议室数量',
  YT: '请选择业态类型',
  TCWLX: '请选择停车位类型',
  ZXQK: '请选择装修情况',
  HX: '请选择户型',
  CX: '请选择朝向',
  ZX: '请选择装修',
  KFSJ: '请选择看房时间',
  SNT: '请上传室内图',
  name: '请输入房源亮点',
}

export function entryRules(kind: ListingKind & { ZLC?: unknown }, needsCode: boolean): Rules {
  const { name, phone } = ownerFields(kind)
  const all = { ...messages, [name]: '请输入姓名', [phone]: '请输入手机号码' }
  return {
    ...Object.fromEntries(Object.entries(all).map(([field, message]) => [field, needed(message)])),
    louceng: [
      ...needed(messages.louceng),
      { validator: (floor) => !isAboveTop(floor, kind.ZLC), message: FLOOR_TOO_HIGH, trigger: 'blur' },
    ],
    [priceField(kind)]: amount(`请输入${priceLabel(kind)}`),
    MJ: amount('请输入面积'),
    YFYM: needsCode ? needed('请输入房源编码') : [],
  }
}

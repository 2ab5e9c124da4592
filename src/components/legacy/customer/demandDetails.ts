/** The older form for the details of a customer's demand. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rules } from '@/components/form/rules'
import { band, heading } from '@/components/form/sections'
import { text } from '@/composables/query'
import { labels } from '@/tables/labels'
import type { UntrustedRecord } from '@/utils/untrustedRecord'
import { choiceFields, usualChoices } from './customerRows'
import { afterProperty, joined, pairField, rents, second, totalPrices, wheels } from './pairs'

const uses = wheels('用途类型', '不限 普通住宅 商住两用 别墅 商铺 其他')
const features = (name: string, label: string) =>
  pairField(name, label, wheels(label, '阳台 独立卫生间 厨房 客厅 其他'))
/**
 * Gives a column as one text with spaces, as `wheels` takes it: `counted(13, 2010, '年')` runs from
 * "2010年" to "2022年". The two numbers are added before the unit makes the sum a text.
 */
const counted = (length: number, first: number, unit: string) =>
  Array.from({ length }, (_, at) => first + at + unit).join(' ')

/**
 * `exclusive` has to be one of `names`. The list of shop formats has no "不限", so it passes "其他"
 * instead.
 */
const tags = (name: string, label: string, names: string, exclusive = '不限'): FieldRecord => ({
  type: 'selectChange',
  name,
  label,
  options: labels(names),
  exclusive,
  joiner: ',',
  ticks: 'left',
  placeholder: '请选择',
  confirmText: '确认',
})
/**
 * Has no placeholder, so `messageOf` could not make a message for it. `detailRules` therefore
 * leaves radios out.
 */
const radio = (name: string, label: string): FieldRecord => ({
  type: 'radio',
  name,
  label,
  option: labels('未知 具备 不具备'),
})
/**
 * A fact from the earlier form, for reading. It has no `name`, and that keeps it out of `details`,
 * and so out of the empty values and the rules.
 */
const told = (label: string, value: unknown): FieldRecord => ({
  type: 'text',
  label,
  value: text(value),
  readOnly: true,
})

const wishes = (form: UntrustedRecord) => [
  told('目的', form.objective),
  told('商圈', form.district),
  told('小区', form.residential),
  told('面积', second(form.measure)),
  told('居室', joined(form.housewear)),
]

/**
 * Returns the blocks with a flag instead of leaving the hidden ones out, because `details` needs
 * the rows of them all. For "租赁" and "住宅" the flags show three blocks: the one with the
 * decoration, the one with the move-in time and the last one.
 */
function blocks(form: UntrustedRecord): [shown: boolean, rows: FieldRecord[]][] {
  // Without a type and a property these flags are all false, and just the two blocks marked `true`
  // are shown.
  const [buys, lets] = [form.type === '买二手', form.type === '租赁']
  const [home, shop, office] = ['住宅', '商铺', '写字楼'].map((kind) => form.property === kind)
  const guarded = afterProperty(form)
  // The placeholder given here replaces the "请选择" of `pairField`, and `messageOf` builds its
  // message from it.
  const step = (name: string, label: string, placeholder: string) =>
    pairField(name, label, uses, { ...guarded, placeholder })
  return [
    [
      buys,
      [
        pairField('payments', '首付', totalPrices),
        pairField('payment', '月供', rents),
        pairField('method', '付款方式', wheels('付款方式', '不限 全款 公积金贷款 商业贷款 组合贷款'), guarded),
      ],
    ],
    [buys, wishes(form)],
    [
      true,
      [
        pairField('renovation', '装修', wheels('装修类型', '不限 毛胚 简装 精装 豪华'), guarded),
        tags('orientation', '朝向', '不限 东 东南 南 西南 西 西北 北 东北'),
        tags('floor', '楼层', '不限 低楼层 中楼层 高楼层 不要一层 不要顶层'),
        tags('buliding', '楼龄', '不限 5年内 5-10年 10-15年 15-20年 20年以上'),
      ],
    ],
    [
      lets && (home || shop),
      [
        pairField('checkTime', '入住时间', wheels(counted(13, 2010, '年'), counted(12, 1, '月')), { format: joined }),
        pairField('lease', '租期', wheels('租期时间', '1个月以上 1-3个月 4-6个月 7-9个月 10-12个月 1年以上 长期')),
        pairField('otherNeed', '其他需求', wheels('其他需求', '养宠物 要办理居民证 有电梯')),
      ],
    ],
    [
      shop,
      [
        pairField('shopType', '商铺类型', wheels('商铺类型', '临街店铺 档口摊位 综合商业体 写字楼 其他')),
        tags(
          'shopFormat',
          '商铺业态',
          '餐饮 美容美发 儿童亲子 休闲娱乐 生活服务 零售 批发 宾馆住宿 汽车服务 其他',
          '其他',
        ),
        features('ancillary', '附属设施'),
        features('requirement', '其他需求'),
      ],
    ],
    [buys && home, [pairField('purpose', '用途', uses, guarded), radio('purchase', '购房资质')]],
    [
      office,
      [
        features('rooms', '房间'),
        features('areaDetail', '区域详情'),
        features('particulars', '楼栋详情'),
        radio('bulk', '大宗'),
      ],
    ],
    [
      true,
      [step('follow', '跟进', '写跟进'), step('takeLook', '带看', '约带看'), step('appointment', '约签', '发起约签')],
    ],
  ]
}

/**
 * The rows depend on `form.type` and `form.property` at the time of the call, so they must be
 * built again when either changes. The band before a block gets the same `show` as its rows;
 * otherwise a hidden block would leave its divider behind.
 */
export const detailFields = (form: UntrustedRecord): FieldRecord[] => [
  heading('基本信息'),
  told('姓名', form.name),
  told('性别', form.sex),
  { type: 'stars', name: 'source', label: '客户意愿' },
  told('委托来源', second(form.stars)),
  told('客源分组', second(form.grouping)),
  told('贷款情况', second(form.loan)),
  band,
  heading('需求信息'),
  ...choiceFields(usualChoices),
  ...(form.type === '租赁' ? [told('心理租金', second(form.rent)), ...wishes(form)] : []),
  { ...told('心理总价', second(form.totalPrice)), show: form.type === '买二手' },
  ...blocks(form).flatMap(([show, rows]) => [band, ...rows].map((row) => ({ ...row, show }))),
]

/**
 * Taken once from an empty record. The flags are dropped here, so fields of blocks that are hidden
 * at the moment count too.
 */
const details = blocks({})
  .flatMap(([, rows]) => rows)
  .filter(({ name }) => name)

/**
 * `source`, `type` and `property` are missing here, because `detailFields` adds them outside
 * `blocks`. Their starting values must come from elsewhere.
 */
export const emptyDetails = Object.fromEntries(details.map(({ name }) => [name, '']))

/** The message for an empty field, such as "请选择装修". Fields with a placeholder of their own, such as "写跟进", get
 *  "请写跟进". */
const messageOf = ({ label, placeholder }: FieldRecord) =>
  placeholder === '请选择' ? `请选择${label}` : `请${placeholder}`

/**
 * The rules cover the fields of all blocks, whatever the type and property are. `shopType`, for
 * example, gets "请选择商铺类型".
 */
export const detailRules: Rules = Object.fromEntries(
  details
    .filter(({ type }) => type !== 'radio')
    .map((row) => [row.name, [{ required: true, message: messageOf(row), show: true }]]),
)

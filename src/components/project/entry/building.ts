/** The form for a building: its fields, its values, and the record that is sent. */
import { computed, markRaw, reactive, ref, shallowRef, watch } from 'vue'
import { band } from '@/components/form/sections'
import { useKeptChanges } from '@/composables/keptInput'
import { textsOf, type FormValues } from '@/composables/project/entry'
import type { Building, HouseType } from '@/model/project'
import { buildingFields, liftsText, yesOrNo } from '@/model/projectFacts'
import { asList, fromJson } from '@/utils/untrustedRecord'
import HouseTypeRow from '../HouseTypeRow.vue'
import GroupHead from './GroupHead.vue'
import { addressRow, numberRow, optionsOf, radioRow, selectRow, textRow, type EntryRow } from './rows'

const NUMERALS = [...'一二三四五六七八九十']
const counted = (unit: string) => NUMERALS.map((numeral) => numeral + unit)
const ratios = optionsOf(counted('梯'), optionsOf(counted('户')))

/** Turns a ratio such as "2-4", two lifts for four flats, into the picker's text "二梯四户". */
function ratioInWords(ratio = '') {
  const [lifts, homes] = ratio.split('-').map((count) => NUMERALS[Number(count) - 1])
  return lifts && homes ? `${lifts}梯${homes}户` : ratio
}

const typed = (label: string, name: string, required?: string) =>
  textRow(label, name, { placeholder: '请输入', required })
const count = (label: string, name: string, suffix: string, required?: string) =>
  numberRow(label, name, { prefix: '共', suffix, maxlength: 5, placeholder: '请输入', required })
const picked = (label: string, name: string, options: string, required?: string) =>
  selectRow(label, name, optionsOf(options.split(' ')), { required })
const head = (name: string, props: InstanceType<typeof GroupHead>['$props']): EntryRow => ({
  type: 'custom',
  name,
  widget: markRaw(GroupHead),
  borderBottom: false,
  props,
})

const lift = radioRow(
  '是否有电梯',
  'SFYDT',
  [
    { name: '有', value: '是' },
    { name: '无', value: '否' },
  ],
  { required: '请选择是否有电梯' },
)
const lastRows = [
  selectRow('梯户比例', 'THBL', ratios, { column: 2, selectValue: 1, format: liftsText }),
  typed('建成年代', 'JCND'),
  picked('产权年限', 'CQNX', '70 50 40', '请选择产权年限'),
  picked(
    '统计用途',
    'TJYT',
    '普通住宅 车库 别墅 写字楼 商业 工业厂房 平房 底商 商业办公类 地下仓储/库房 人防车位',
    '请选择统计用途',
  ),
  picked(
    '交易权属',
    'JYQS',
    '商品房 已购公房 房改房 经济适用房 动迁安置房 限价商品房 使用权 乡产 私产 军产 公租房 廉租房 校产 宗教产 自建房 保障性商品房',
  ),
  picked('物业类型', 'WYLX', '社区底商 临街店铺 档口摊位 综合商业体 写字楼 其他'),
  picked('建筑类型', 'JSLX', '板楼 塔楼 板塔结合'),
  picked('建筑结构', 'JZJG', '砖木结构 钢结构 钢筋混泥土结构 混合结构 其他结构'),
  picked('嫌恶设施', 'XWSS', '飞机场 加油站 高压电站 垃圾处理场 工厂 墓地/殡仪馆'),
]

/** The returned `resume` restores unsent input, see `useKeptChanges`. To edit a stored building, call `fill` before
 *  `resume`: the other way round, `fill` would overwrite the restored input. */
export function useBuildingForm(askForType: () => void, keeping: { sent(): boolean; edits: boolean }) {
  const form = reactive<FormValues>(textsOf({}, buildingFields))
  const mainForce = shallowRef<HouseType[]>([])

  /** A number for each special floor (特殊楼层) in the form. The names of the floor's two fields end with this number,
   *  such as `up1` and `roomNumber1`. */
  const specialFloors = ref<number[]>([])
  let numbered = 0
  function addFloor({ up, roomNumber }: FormValues = {}) {
    const number = ++numbered
    Object.assign(form, { [`up${number}`]: up ?? '', [`roomNumber${number}`]: roomNumber ?? '' })
    specialFloors.value.push(number)
  }
  const floorRows = (number: number) => [
    head(`floor${number}`, {
      title: '特殊楼层',
      run: () => (specialFloors.value = specialFloors.value.filter((other) => other !== number)),
    }),
    count('楼层数', `up${number}`, '层'),
    count('室号', `roomNumber${number}`, '室'),
  ]

  const typeRow = ({ HXT: plan, MJ, HX, CX }: HouseType): EntryRow => ({
    type: 'custom',
    widget: markRaw(HouseTypeRow),
    props: { plan, lines: { '面积:': MJ, '户型:': HX, '朝向:': CX } },
  })

  watch(
    () => form.SFYDT,
    (_, before) => before === '否' && (form.DTS = ''),
  )

  const rows = computed(() => [
    typed('楼栋名称', 'LDMC', '请输入楼栋名称'),
    addressRow(form, '请输入行政地址'),
    typed('单元号', 'DYH', '请输入单元号'),
    band,
    head('floors', { title: '楼层', adds: '添加特殊楼层', run: addFloor }),
    count('楼层地上', 'LCDS', '层', '请输入地上楼层'),
    count('楼层地下', 'LCDX', '层', '请输入地下楼层'),
    count('室数', 'SH', '室', '请输入室号'),
    ...specialFloors.value.flatMap(floorRows),
    band,
    head('types', { title: '主力户型', adds: '添加主力户型', run: askForType }),
    ...mainForce.value.map(typeRow),
    band,
    lift,
    { ...typed('电梯数', 'DTS', '请输入电梯数量'), show: form.SFYDT !== '否' },
    ...lastRows,
  ])

  function fill(building: Building, types: HouseType[]) {
    const SFYDT = yesOrNo(building.SFYDT, '是', '否') || '否'
    Object.assign(form, textsOf(building, buildingFields), { SFYDT, THBL: ratioInWords(building.THBL) })
    for (const floor of asList(fromJson(building.TSLC))) addFloor(floor)
    mainForce.value = types
  }

  const addedTypes = computed({
    get: () => mainForce.value.filter(({ id }) => !id),
    set: (types) => (mainForce.value = [...mainForce.value, ...types]),
  })
  const resumeForm = useKeptChanges('building', keeping)
  const resumeLists = useKeptChanges('floors and house types', keeping)
  function resume() {
    resumeForm(form)
    resumeLists(reactive({ specialFloors, addedTypes }))
    numbered = Math.max(numbered, ...specialFloors.value)
  }

  function record(): Building {
    const floors = specialFloors.value.map((number) => ({
      up: form[`up${number}`],
      roomNumber: form[`roomNumber${number}`],
    }))
    const texts = textsOf(form, buildingFields)
    return { ...texts, LDMC: texts.LDMC!, DTS: form.SFYDT === '否' ? 0 : texts.DTS, TSLC: JSON.stringify(floors) }
  }

  return { form, rows, mainForce, fill, resume, record }
}

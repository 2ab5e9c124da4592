/** The rows of `ProjectForm` and of its short version, the page `qBulid.vue`. */
import { loadingGuard } from '@/components/form/loadingGuard'
import { band, heading } from '@/components/form/sections'
import { hasValue } from '@/components/form/useFieldValue'
import type { Option } from '@/components/form/types'
import type { Load } from '@/composables/load'
import type { FormValues } from '@/composables/project/entry'
import { plotRatio } from '@/model/houseDetails'
import type { Project } from '@/model/project'
import { entriesOf, parkingRatio, photoFields, yesOrNo } from '@/model/projectFacts'
import { roomLists } from '@/tables/dictionary/room'
import {
  addressRow,
  digitRow,
  kinds,
  numberRow,
  optionsOf,
  photoRow,
  radioRow,
  selectRow,
  textRow,
  videoRow,
  type EntryRow,
} from './rows'

const yesNo: Option[] = [
  { name: '是', value: 1 },
  { name: '不是', value: 0 },
]
const haveOrNot: Option[] = [
  { name: '有', value: '1' },
  { name: '无', value: '0' },
]

export const emptyModel = (): FormValues => ({ SSCQ: '', SSSQ: '', XQSS: [] })

/** The form's values for a stored project. */
export function modelOf(project: Project): FormValues {
  const { id, info, life, ZHS } = project
  const model: FormValues = { ...emptyModel(), ...project, ...info, ...life, id, project_id: id }
  for (const name of [...photoFields, 'XQ_SP', 'XQSS']) model[name] = entriesOf(model[name])
  for (const name of ['SFFB', 'RCFL']) model[name] = yesOrNo(model[name], 1, 0)
  for (const name of ['SFYRQ', 'SFYRS', 'SFYZS']) model[name] = yesOrNo(model[name], '1', '0')
  return { ...model, RJL: plotRatio(info), vehicleRatio: parkingRatio(info, ZHS) }
}

const needed = (row: EntryRow): EntryRow => ({ ...row, required: `${row.label}不能为空` })
const toFill = (row: EntryRow): EntryRow => ({ ...row, placeholder: `请填写${row.label}` })
const yuan = (label: string, name: string) => digitRow(label, name, { suffix: '元' })

const names = [needed(toFill(textRow('楼盘名称', 'LPMC'))), toFill(textRow('楼盘别名', 'LPBC'))]
const region = needed({ type: 'region', label: '所属城区', name: 'SSCQ' })
type Districts = Load<string[]>
const businessDistrict = (districts?: Districts) =>
  selectRow('所属商圈', 'SSSQ', optionsOf(districts?.data.value ?? []), {
    guard: districts && loadingGuard(districts, '商圈加载中'),
    help: '所属商圈根据城区区域选择',
  })
const photos = heading('小区实景', {
  id: 'title5',
  tip: '请上传以下任意照片，每项最多三张，图片小于15M，支持拓展名：jpg、jpeg、png、bmp、gif格式',
  tipPosition: 'bottom',
})

export const quickRows = (model: FormValues, districts: Districts): EntryRow[] => [
  heading('基础信息', { id: 'title1' }),
  needed(radioRow('楼盘楼型', 'LRLX', kinds)),
  ...names,
  region,
  needed(businessDistrict(districts)),
  addressRow(model, '行政地址不能为空'),
  band,
  photos,
  photoRow('小区大门照片', 'XQ_DMZP'),
  photoRow('小区楼栋照片', 'XQ_LDZP'),
]

const factRows = (model: FormValues, districts?: Districts): EntryRow[] => [
  heading('基础信息', { id: 'title1' }),
  needed(radioRow('楼盘类型', 'LRLX', kinds)),
  ...names,
  needed(toFill(numberRow('总楼栋数', 'ZLDS'))),
  needed(toFill(numberRow('总户数', 'ZHS'))),
  region,
  businessDistrict(districts),
  addressRow(model, '行政地址不能为空'),
  needed(toFill(textRow('开发企业', 'KFQY'))),
  band,
  heading('项目信息', { id: 'title2' }),
  needed(digitRow('占地面积', 'ZDMJ', { suffix: 'm²' })),
  needed(digitRow('建筑面积', 'JJMJ', { suffix: 'm²' })),
  textRow('容积率', 'RJL', { show: false }),
  needed(digitRow('绿化率', 'LHL', { suffix: '%' })),
  { type: 'selectChange', label: '小区设施', name: 'XQSS', options: roomLists.communityFacilitiesList },
  radioRow('是否封闭', 'SFFB', yesNo),
  radioRow('人车分流', 'RCFL', yesNo),
  needed(numberRow('地上车位数', 'DSCWS')),
  needed(numberRow('地下车位数', 'DXCWS')),
  textRow('车位配比', 'CWPB', { show: false }),
  band,
  heading('生活信息', { id: 'title3' }),
  needed(selectRow('用电类型', 'YDLX', roomLists.electricTypeList)),
  needed(selectRow('用水类型', 'YSLX', roomLists.waterTypeLIst)),
  radioRow('是否有燃气', 'SFYRQ', haveOrNot, { required: '请确认是否有燃气' }),
  yuan('燃气费', 'RQF'),
  selectRow('供暖类型', 'GNLX', roomLists.heatingTypeList),
  yuan('供暖费用', 'GNFY'),
  radioRow('是否有热水', 'SFYRS', haveOrNot),
  yuan('热水费', 'RSF'),
  radioRow('是否有中水', 'SFYZS', haveOrNot),
  yuan('中水费', 'ZSF'),
  band,
  heading('物业信息', { id: 'title4' }),
  needed(textRow('物业公司', 'WYGS')),
  textRow('物业电话', 'WYDH'),
  needed(yuan('物业服务费', 'WYF')),
  yuan('停车服务费', 'TCFWF'),
]

const neededPhoto = (label: string, name: string) => photoRow(label, name, { required: `至少上传一张${label}` })

export const editableRows = (model: FormValues, districts: Districts): EntryRow[] => [
  ...factRows(model, districts),
  band,
  photos,
  neededPhoto('小区大门照片', 'XQ_DMZP'),
  neededPhoto('小区外立面照片', 'XQ_WLMZP'),
  photoRow('小区园林照片', 'XQ_YLZP'),
  neededPhoto('小区楼栋照片', 'XQ_LDZP'),
  neededPhoto('小区配套照片', 'XQ_PTZP'),
  videoRow('小区视频', { help: '每视频时长≤5分钟' }),
]

const hiddenWhenEmpty = 'LPBC XQSS SFFB RCFL RQF GNLX GNFY SFYRS RSF SFYZS ZSF WYDH WYF TCFWF'.split(' ')

export const readOnlyRows = (model: FormValues): EntryRow[] =>
  factRows(model).map((row) => ({
    ...row,
    show: !hiddenWhenEmpty.includes(row.name ?? '') || hasValue(model[row.name!]),
    ...(row.name === 'RJL' && { value: model.RJL || '数据出错' }),
    ...(row.name === 'XZDZ' && { textEmphasis: true }),
  }))

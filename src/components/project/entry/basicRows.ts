/** The form rows for the basic data of a stored project. */
import { band, heading } from '@/components/form/sections'
import type { FormValues } from '@/composables/project/entry'
import type { ChosenPlace } from '@/platform/places'
import { kinds, numberRow, photoRow, positionOf, radioRow, textRow, videoRow, type EntryRow } from './rows'

const needed = (row: EntryRow): EntryRow => ({ ...row, required: `请输入${row.label}` })
const photo = (caption: string, name: string, label = `小区${caption}`) =>
  photoRow(label, name, {
    caption,
    required: `请上传小区${caption}`,
    help: '图片大小小于15M,支持拓展名：jpg、jpeg、png、bmp、gif格式的图片,图片张数：不超过3张。',
  })

export const basicRows = (model: FormValues): EntryRow[] => [
  radioRow('录入类型', 'LRLX', kinds, { required: '请选择楼盘类型' }),
  band,
  heading('楼盘基本信息'),
  needed(textRow('楼盘名称', 'LPMC')),
  textRow('楼盘别名', 'LPBC'),
  needed(numberRow('总楼栋数', 'ZLDS')),
  needed(numberRow('总户数', 'ZHS')),
  { type: 'region', label: '所属城区', name: 'SSCQ', placeholder: '请选择', format: String, required: '请选择区域' },
  needed(textRow('所属商圈', 'SSSQ')),
  needed({
    type: 'place',
    label: '行政地址',
    name: 'XZDZ',
    placeholder: '请输入详细行政地址',
    take: (place: ChosenPlace) => Object.assign(model, positionOf(place)),
  }),
  photo('大门照片', 'XQ_DMZP', '小区大门照片（含门牌号）'),
  photo('外立面照片', 'XQ_WLMZP'),
  { ...photo('园林照片', 'XQ_YLZP'), show: model.LRLX === '住宅' },
  photo('楼栋照片', 'XQ_LDZP'),
  photo('配套照片', 'XQ_PTZP'),
  videoRow('上传小区视频', { caption: '小区视频', required: '请上传小区视频', help: '每视频时长≤5分钟。' }),
]

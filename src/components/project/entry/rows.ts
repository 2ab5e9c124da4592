/** Helpers for the rows of the forms about projects and communities. */
import type { FieldRecord, FieldType } from '@/components/form/fieldRecord'
import type { Rule, Rules } from '@/components/form/rules'
import type { Option } from '@/components/form/types'
import { accepted } from '@/composables/action'
import type { FormValues } from '@/composables/project/entry'
import { chooseLocation, type ChosenPlace } from '@/platform/places'

export type EntryRow = FieldRecord & {
  /** The message if the field is empty. Without it the field is optional. */
  required?: string
  /** A further condition for the field to count as filled. */
  filled?(): boolean
  iconClick?(): unknown
}
export type More = Partial<EntryRow>

export function rulesOf(rows: readonly EntryRow[]): Rules {
  const trigger: Rule['trigger'] = ['blur', 'change']
  const rules = ({ type, label, required, filled }: EntryRow): Rule[] => {
    const validator = (value: unknown) => String(value).trim() !== '' && (filled?.() ?? true)
    const figure: Rule = { type: 'number', min: 0, message: `${label}请填写数字`, trigger: 'blur' }
    return [
      ...(required ? [{ required: true, show: true, validator, message: required, trigger }] : []),
      ...(type === 'digit' ? [figure] : []),
    ]
  }
  return Object.fromEntries(rows.flatMap((one) => (one.name ? [[one.name, rules(one)]] : [])))
}

const ofType =
  (type: FieldType) =>
  (label: string, name: string, more?: More): EntryRow => ({ type, label, name, ...more })
export const [textRow, numberRow, digitRow, customRow] = [
  ofType('text'),
  ofType('number'),
  ofType('digit'),
  ofType('custom'),
]

export const optionsOf = (names: readonly string[], children?: readonly Option[]): Option[] =>
  names.map((name) => ({ name, value: name, children }))

export const selectRow = (label: string, name: string, options: readonly Option[], more?: More) =>
  ofType('select')(label, name, { options, placeholder: '请选择', ...more })

export const radioRow = (label: string, name: string, option: readonly Option[], more?: More) =>
  ofType('radio')(label, name, { option, row: 3, ...more })

export const kinds = optionsOf(['住宅', '商铺', '写字楼'])

export const photoRow = (label: string, name: string, more?: More) =>
  ofType('uploadImage')(label, name, { max: 3, size: 15, uploadType: 'room', labelPosition: 'top', ...more })
export const videoRow = (label: string, more?: More) =>
  ofType('uploadVideo')(label, 'XQ_SP', { maxTime: 300, uploadType: 'room', labelPosition: 'top', ...more })

export const positionOf = ({ longitude: lng, latitude: lat }: ChosenPlace) => ({ lng, lat })

export const addressRow = (model: FormValues, required: string) =>
  textRow('行政地址', 'XZDZ', {
    required,
    placeholder: '请选择行政地址',
    suffix: 'icon-map',
    suffixColor: 'var(--q-brand)',
    help: '点击右侧定位获取行政地址',
    iconClick: () =>
      accepted(async () => {
        const place = await chooseLocation()
        Object.assign(model, positionOf(place), { XZDZ: place.address || place.name })
      }),
  })

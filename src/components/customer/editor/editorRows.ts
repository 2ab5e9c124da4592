/** The rows of `PopupEnterClient`, a form for a customer's demands that only a test page uses. It stores ranges with
 *  their units, such as "100-150万". The app's own form stores them without units. */
import { markRaw, reactive } from 'vue'
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Option } from '@/components/form/types'
import type { Demand } from '@/model/customer'
import { demandFields, entriesOf, labelOf, type DemandField } from '@/tables/demandFields'
import { areaList } from '@/tables/regions/areaTree'
import { formatDate } from '@/utils/formatDate'
import { pairRow, projectNames } from '../entry/demandRows'
import NameWheel from './NameWheel.vue'

const everywhere = { offered: undefined }
const usedHomes = { offered: ({ GMLX, FWLX }: Demand) => GMLX === '买二手' && FWLX === '住宅' }
const differences: Record<string, Partial<DemandField>> = {
  SF: everywhere,
  YG: everywhere,
  FKFS: everywhere,
  SQ: { label: '商圈' },
  YT: usedHomes,
  GFZZ: usedHomes,
  SPLX: { marked: false },
  SPYT: { marked: false },
}

export const editorFields = demandFields.map((field) => ({ ...field, ...differences[field.key] }))

const rangeUnits: Record<string, string> = {
  XLZJ_ZONG: '万',
  XLZJ_ZU: '元/月',
  XLDJ: '元/平/月',
  MJ: '平',
  SF: '万',
  YG: '元',
}

const named = (name: string, children?: readonly Option[]): Option => ({ name, value: name, children })
const regions = areaList.map(({ name, cities }) =>
  named(
    name,
    cities.map((city) =>
      named(
        city.name,
        city.districts.map((district) => named(district.name)),
      ),
    ),
  ),
)

export function useEditorRows(): (field: DemandField, demand: Demand) => FieldRecord {
  const widget = markRaw(NameWheel)
  const search = reactive({ q: '', find: projectNames })

  return (field, demand) => {
    const { key, placeholder } = field
    const options = entriesOf(field, demand).map(({ name, children }) => named(name, children))
    const row = { name: key, label: labelOf(field, demand), placeholder }
    if (key in rangeUnits)
      return {
        ...row,
        type: 'custom',
        widget,
        props: { names: options.map(({ name }) => name), unit: rangeUnits[key] },
      }
    if (['CX', 'LC', 'LL', 'SPYT'].includes(key))
      return { ...row, type: 'selectChange', options, joiner: '、', ticks: 'none' }
    if (['GFZZ', 'DZ'].includes(key)) return { ...row, type: 'radio', option: options }
    const special: Record<string, FieldRecord> = {
      JS: { ...pairRow, options },
      SQ: { ...pairRow, column: 3, options: regions },
      XQ: { type: 'custom', widget, props: { search } },
      GZDD: { type: 'text' },
      RZSJ: { type: 'date', format: (day: string) => formatDate(day) },
    }
    return { ...row, ...(special[key] ?? { type: 'select', options }) }
  }
}

/** The form rows for a demand. */
import { computed } from 'vue'
import { projectList } from '@/api/broker'
import type { FieldRecord } from '@/components/form/fieldRecord'
import { loadingGuard } from '@/components/form/loadingGuard'
import { useRegionColumns } from '@/components/form/regionColumns'
import type { Rules } from '@/components/form/rules'
import { useLoad } from '@/composables/load'
import type { Demand } from '@/model/customer'
import { formatDate } from '@/utils/formatDate'
import { entriesOf, labelOf, type DemandField } from '@/tables/demandFields'

/** High enough for all communities and projects: the pickers load only one page. */
const ALL_PROJECTS = 1000

export async function projectNames(q?: string): Promise<string[]> {
  const { data } = await projectList({ params: { q, limit: ALL_PROJECTS } })
  return [...new Set(data.flatMap(({ LPMC }) => LPMC ?? []))]
}

/** A form row with a picker of two columns. The two values are joined by "-", both in the record and on the screen. */
export const pairRow = { type: 'select', column: 2, selectValue: 1, sign: '-', format: String } as const

function checkRooms(pair: string): string | undefined {
  const [from, to] = pair.split('-').map((count) => parseInt(count))
  return from > to ? '左边居室不能大于右边' : undefined
}

/** With `only`, the field with this key is the only one that is checked. */
export const rulesOf = (fields: readonly DemandField[], only?: string): Rules =>
  Object.fromEntries(
    fields.map(({ key, required, marked }) => {
      const isChecked = Boolean(required) && (only ?? key) === key
      return [key, [{ required: isChecked, message: required, show: Boolean(required || marked), trigger: 'change' }]]
    }),
  )

export function useDemandRows(): (field: DemandField, demand: Demand) => FieldRecord {
  const regions = useRegionColumns()
  void regions.load()
  const projects = useLoad(() => projectNames(), { empty: () => false })
  const options = computed(() => projects.data.value?.map((name) => ({ name, value: name })) ?? [])

  const special: Record<string, () => Partial<FieldRecord>> = {
    JS: () => ({ ...pairRow, check: checkRooms }),
    SQ: () => ({ type: 'region', lists: regions, format: String }),
    XQ: () => ({ options: options.value, guard: loadingGuard(projects, '小区加载中') }),
    GZDD: () => ({ type: 'text', maxlength: 50 }),
    RZSJ: () => ({ type: 'date', format: (day: string) => formatDate(day, 'spelled') }),
  }

  return (field, demand) => ({
    type: 'select',
    name: field.key,
    label: labelOf(field, demand),
    placeholder: field.placeholder,
    options: entriesOf(field, demand),
    format: (value: string) => value + (field.unit ?? ''),
    ...special[field.key]?.(),
  })
}

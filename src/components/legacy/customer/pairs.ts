/** Pickers with two columns, for the older customer forms. The first column usually contains only a title. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Option } from '@/components/form/types'
import { nested } from '@/tables/dictionary/entries'
import { labels } from '@/tables/labels'

export type Pair = [string, string] | ''

export const wheels = (first: string, second: string): readonly Option[] => nested(first, labels(second))

export const totalPrices = wheels(
  '价格区间',
  '50-100万 100-150万 150-200万 200-250万 250-300万 300-500万 500-800万 800-1000万 1000万-2000万 2000万以上',
)
export const rents = wheels(
  '价格区间',
  '1-5000元/月 5000-8000元/月 8000-10000元/月 10000-20000元/月 20000-50000元/月 50000-100000元/月',
)

/** The value may come from the storage, and so have any type. */
export const second = (pair: unknown): string => (Array.isArray(pair) ? String(pair[1] ?? '') : '')
export const joined = (pair: unknown, sign = ''): string => (Array.isArray(pair) ? pair.join(sign) : '')

export const pairField = (
  name: string,
  label: string,
  options: readonly Option[],
  own?: Partial<FieldRecord>,
): FieldRecord => ({
  type: 'select',
  column: 2,
  asList: true,
  placeholder: '请选择',
  format: second,
  name,
  label,
  options,
  ...own,
})

export const afterProperty = (form: { property?: unknown }) => ({
  guard: () => (form.property ? undefined : '请先选择需求物业'),
})

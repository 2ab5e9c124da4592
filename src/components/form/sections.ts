/** The rows that divide a form into sections. */
import type { FieldRecord } from './fieldRecord'

export const band = { type: 'line', height: 8, background: 'var(--q-bg)', borderBottom: false } satisfies FieldRecord

export const heading = (label: string, more?: Partial<FieldRecord>): FieldRecord => ({
  type: 'title',
  label,
  borderBottom: false,
  ...more,
})

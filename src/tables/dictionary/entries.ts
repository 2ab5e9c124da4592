import { labels } from '../labels'
import type { DictEntry } from '../types'

type Entries = readonly DictEntry[]

/** Picker entries. "50-100万" has the value "50-100", and "2000万以上" the value "2000". */
export const ranges = (text: string): Entries =>
  labels(text).map(({ name }) => ({ name, value: name.replace(/[^\d-].*/, '') }))

/** Two picker columns: each name in the first opens its own entries in the second. */
export const grouped = (groups: Record<string, Entries>): Entries =>
  Object.entries(groups).map(([name, children]) => ({ name, value: name, children }))

/** Two picker columns: every label in the first opens the same entries in the second. */
export const nested = (text: string, children: Entries): Entries =>
  labels(text).map((entry) => ({ ...entry, children }))

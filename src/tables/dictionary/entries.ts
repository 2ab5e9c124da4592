import { labels } from '../labels'
import type { DictEntry } from '../types'

type Entries = readonly DictEntry[]

/** Ranges such as "50-100万", which are stored without their unit; an open one by its lower bound. */
export const ranges = (text: string): Entries =>
  labels(text).map(({ name }) => ({ name, value: name.replace(/[^\d-].*/, '') }))

/** Two picker columns: each name opens its own entries. */
export const grouped = (groups: Record<string, Entries>): Entries =>
  Object.entries(groups).map(([name, children]) => ({ name, value: name, children }))

/** Two picker columns: every label opens the same entries. */
export const nested = (text: string, children: Entries): Entries =>
  labels(text).map((entry) => ({ ...entry, children }))

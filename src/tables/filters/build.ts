import { deepFreeze } from '../copy'
import { labels } from '../labels'
import type { DeepReadonly, FilterMenu, FilterOption, OptionGroup, OptionValue } from '../types'

type Menu = DeepReadonly<FilterMenu>
type Group = DeepReadonly<OptionGroup>
export type Options = DeepReadonly<FilterOption[]>

export const coded = <Value extends OptionValue>(values: Record<string, Value>): Options =>
  Object.entries(values).map(([name, value]) => ({ name, value }))

/** Labels after a first option that means "no limit". */
export const withNone = (none: string, text: string): Options => [{ name: none, value: null }, ...labels(text)]

export const group = (name: string, submenu: Options, fliterName?: string): Group =>
  deepFreeze({ name, fliterName, submenu })

/** A group with inputs for a minimum and a maximum. */
export const interval = (of: Group): Group => deepFreeze({ ...of, type: 'interval' })

export const hierarchy = (name: string, submenu: Options, fliterName?: string): Menu & Group =>
  deepFreeze({ name, type: 'hierarchy', fliterName, submenu })

export const sheet = (name: string, submenu: readonly Group[]): Menu => deepFreeze({ name, type: 'radio', submenu })

/** The menu "区域". Its options are added where it is shown. */
export const region = (type: 'hierarchy' | 'grade', fliterName?: string): Menu =>
  deepFreeze({ name: '区域', type, fliterName, submenu: [] })

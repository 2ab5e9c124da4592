export type DeepReadonly<T> = T extends object ? { readonly [K in keyof T]: DeepReadonly<T[K]> } : T
export type Writable<T> = T extends object ? { -readonly [K in keyof T]: Writable<T[K]> } : T

/** A minimum and a maximum; null is an open end. */
export type Range = [number | null, number | null]
export type OptionValue = string | number | Range | null

export interface FilterOption {
  name: string
  value: OptionValue
  submenu?: FilterOption[]
  /** The option is chosen. */
  isSubmenu?: boolean
}

export interface OptionGroup {
  name: string
  /** "interval" adds the inputs for a minimum and a maximum. */
  type?: string
  /** The request parameter that receives the choice. */
  fliterName?: string
  submenu: FilterOption[]
}

export interface FilterMenu {
  name: string
  type?: 'hierarchy' | 'grade' | 'radio' | 'hierarchy-column' | 'filter'
  fliterName?: string
  submenu: (FilterOption | OptionGroup)[]
}

/** The choice in one group of a "radio" or "filter" menu: the option at the position `indexs[0]`, or the range from
 *  `min` to `max`. */
export interface GroupResult {
  min: string | null
  max: string | null
  indexs: [number | null]
  value: OptionValue | [string, string]
}

/** What a filter bar reports. `vlaue`: its menus. `indexs`: the choice in each menu:
 *  - `[null]`: no choice.
 *  - `[2]`: the third option.
 *  - `[[0, 3]]`: the first option, and the fourth option in its submenu.
 *  - One `GroupResult` for each group, once the user has confirmed a menu with groups. */
export interface Selection {
  indexs: (number | number[] | GroupResult | null)[][]
  vlaue: FilterMenu[]
}

/** Filter menus. They can't be changed: a filter bar marks the chosen options in copies. */
export type MenuTable = DeepReadonly<FilterMenu[]>

export interface DictEntry {
  readonly name: string
  readonly value: string
  readonly children?: readonly DictEntry[]
}

export interface RegionRow {
  id: number
  pcode: string
  code: string
  name: string
}

export interface Area {
  id: number
  name: string
}

export interface AreaCity extends Area {
  districts: Area[]
}

export interface AreaProvince extends Area {
  cities: AreaCity[]
}

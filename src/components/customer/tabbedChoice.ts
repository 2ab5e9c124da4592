interface TabChoice<T> {
  activeIndex: number[]
  /** The chosen item of the tab's first column. Empty until the user scrolls a column of the tab or confirms. */
  value: T | ''
}

/** The choice in a `TabbedPicker`. `record` holds the choice of every tab. The other fields describe the columns of the
 *  current tab: the chosen positions (`indexs`), the chosen items (`value`) and all items (`values`). */
export interface TabbedChoice<T> {
  indexs: number[]
  value: T[]
  values: T[][]
  record: TabChoice<T>[]
}

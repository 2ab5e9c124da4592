interface TabChoice<T> {
  activeIndex: number[]
  /** The chosen item of the tab's first column. Empty until the user scrolls a column of the tab or confirms. */
  value: T | ''
}

/** The choice in a `TabbedPicker`. `record` has the choice of every tab, the other fields belong to the current tab. */
export interface TabbedChoice<T> {
  indexs: number[]
  value: T[]
  values: T[][]
  record: TabChoice<T>[]
}

interface TabChoice<T> {
  activeIndex: number[]
  /** The chosen item of the tab's first column. Empty until a wheel is turned. */
  value: T | ''
}

/** The choice in a `TabbedPicker`: first the current tab's, and in `record` that of every tab. */
export interface TabbedChoice<T> {
  indexs: number[]
  value: T[]
  values: T[][]
  record: TabChoice<T>[]
}

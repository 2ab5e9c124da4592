interface TabChoice<T> {
  activeIndex: number[]
  /** The item of the tab's first column; empty until a wheel was turned. */
  value: T | ''
}

/** The current tab's wheels, and the choice of every tab. */
export interface TabbedChoice<T> {
  indexs: number[]
  value: T[]
  values: T[][]
  record: TabChoice<T>[]
}

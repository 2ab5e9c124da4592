import type { Component } from 'vue'

/** A button of a row: at its bottom (`WorkActions`), or uncovered when the row is dragged (`SwipeRow`). */
export interface WorkAction {
  label: string
  icon?: Component
  danger?: boolean
  /** For screen readers, only in a `SwipeRow`: the person or item that the action is about. */
  about?: string
  run(): unknown
}

import type { Component } from 'vue'

/** A button of a row in the agents' lists: at its bottom (`WorkActions`) or behind it (`SwipeRow`). */
export interface WorkAction {
  label: string
  icon?: Component
  danger?: boolean
  /** For screen readers: the person or item that the action is about. */
  about?: string
  run(): unknown
}

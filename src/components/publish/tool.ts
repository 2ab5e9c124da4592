import type { Component } from 'vue'

/** A button of an editor's toolbar. */
export interface Tool {
  name: string
  icon?: Component
  run(): unknown
  on?: boolean
  show?: boolean
  disabled?: boolean
  badge?: number
}

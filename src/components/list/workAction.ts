import type { Component } from 'vue'

/** A button under a work card. */
export interface WorkAction {
  label: string
  icon?: Component
  danger?: boolean
  run(): unknown
}

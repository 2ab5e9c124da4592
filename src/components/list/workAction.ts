import type { Component } from 'vue'

/** A button at the bottom of a card in the agents' lists. */
export interface WorkAction {
  label: string
  icon?: Component
  danger?: boolean
  /** For screen readers: the person or item that the action is about. */
  about?: string
  run(): unknown
}

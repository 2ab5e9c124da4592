import type { Component } from 'vue'
import { push, type Target } from '@/platform/pages'

/** One line of a settings page. It has a switch when it has `on`, and usually an arrow when it has `action`. */
export interface SettingRow {
  title: string
  /** A grey line under the title. */
  tip?: string
  value?: string | number
  required?: boolean
  icon?: Component
  /** The address of a round picture in the value's place. */
  picture?: string
  /** A red dot after the value. */
  dot?: boolean
  /** While a returned promise runs, further taps are ignored. */
  action?(): unknown
  arrow?: boolean
  /** Whether the rows that this one folds are shown. */
  open?: boolean
  /** One of several choices: a tick in the arrow's place. */
  checked?: boolean
  /** The state of the switch. */
  on?: boolean
  /** Saves the state `next`. After a refusal the switch shows the old state again. */
  toggle?(next: boolean): unknown
  /** A question mark after the title: the text that it shows, or what a tap on it does. */
  help?: string | (() => unknown)
  disabled?: boolean
  /** The title alone, in the middle, like a button. */
  centred?: boolean
  danger?: boolean
  show?: boolean
  /** The name of the slot of `SettingRows` that fills the value's place. */
  slot?: string
}

export const linkRow = (title: string, target: Target, tip?: string): SettingRow => ({
  title,
  tip,
  action: () => push(target),
})

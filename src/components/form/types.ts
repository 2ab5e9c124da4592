/** The types for the fields of a form and for their widgets. */
import type { Component, StyleValue } from 'vue'

export type FieldType =
  | 'text'
  | 'number'
  | 'digit'
  | 'textarea'
  | 'radio'
  | 'checkbox'
  | 'stars'
  | 'selectChange'
  | 'date'
  | 'dateChange'
  | 'dateTime'
  | 'userPhone'
  | 'select'
  | 'selectSFMN'
  | 'selectKFSJ'
  | 'selectPath'
  | 'region'
  | 'place'
  | 'upload'
  | 'uploadImage'
  | 'uploadVideo'
  | 'idCard'
  | 'addContacts'
  | 'addAgent'
  | 'title'
  | 'tip'
  | 'community'
  | 'line'
  | 'custom'

export interface FieldRecord {
  type: FieldType
  /** Key of the value in the model and of its rules. */
  name?: string
  label?: string
  /** A start value in place of the model's. */
  value?: unknown
  /** Makes this field read-only in an editable form. In a read-only form, `false` has no effect. */
  readOnly?: boolean
  show?: boolean | number
  /** A grey line under the row. */
  help?: string
  /** What a question mark after the label explains. */
  tooltip?: string
  /** The page's own widget, for the type "custom". Without a label it spans the row. */
  widget?: Component
  labelPosition?: 'left' | 'top'
  labelWidth?: number | string
  style?: StyleValue
  borderBottom?: boolean
  id?: string
  /** The widget's own properties. */
  [own: string]: unknown
}

export interface Option {
  readonly name: string
  readonly value: string | number
  readonly children?: readonly Option[]
}

/** What the form passes to every widget. */
export interface WidgetProps<V> {
  value?: V | null
  label?: string
  placeholder?: string
  readOnly?: boolean
  required?: boolean
  align?: 'left' | 'right'
  /** Rises when the widget should take over `value` anew. */
  revision?: number
}

export interface PickerProps<V> extends WidgetProps<V> {
  color?: string
  format?(value: V): string
  /** Called on a tap. If it returns a message, that is shown and the picker stays closed. */
  guard?(): string | undefined
}

export interface CheckedPickerProps<V> extends PickerProps<V> {
  /** Called when the user confirms a choice. If it returns a message, that is shown and the picker stays open. */
  check?(value: V): string | undefined
}

export interface WidgetEmits<V> {
  /** `starting`: the widget reports the value that it starts with, not a change by the user. */
  (event: 'updateChange', value: V, starting?: boolean): void
}

/** For widgets that upload files: the form can't be submitted while an upload is `running`. */
export interface PendingEmits {
  (event: 'pending', running: boolean): void
}

export const isShown = (field: FieldRecord): boolean => field.show === undefined || Number(field.show) === 1

/** What pages, the form and its widgets agree on. */
import type { StyleValue } from 'vue'

export type FieldType =
  | 'text'
  | 'number'
  | 'digit'
  | 'textarea'
  | 'radio'
  | 'selectChange'
  | 'date'
  | 'dateChange'
  | 'userPhone'
  | 'select'
  | 'selectSFMN'
  | 'selectKFSJ'
  | 'selectPath'
  | 'region'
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

export interface FieldRecord {
  type: FieldType
  /** Key of the value in the model and of its rules. */
  name?: string
  label?: string
  /** A start value in place of the model's. */
  value?: unknown
  /** Can lock a field of an editable form, never open one of a read-only form. */
  readOnly?: boolean
  show?: boolean | number
  /** A grey line under the row. */
  help?: string
  labelPosition?: 'left' | 'top'
  labelWidth?: number | string
  style?: StyleValue
  borderBottom?: boolean
  /** Element id of the row. */
  id?: string
  /** Every other key goes to the widget as a property of the same name. */
  [own: string]: unknown
}

export interface Option {
  readonly name: string
  readonly value: string | number
  readonly children?: readonly Option[]
}

/** What the form hands to every widget. Widgets copy `value` when they are created and don't follow it. */
export interface WidgetProps<V> {
  value?: V | null
  label?: string
  placeholder?: string
  readOnly?: boolean
  align?: 'left' | 'right'
}

export interface WidgetEmits<V> {
  /** The value as it is stored and sent. `starting` marks the report of a value that no user has touched. */
  (event: 'updateChange', value: V, starting?: boolean): void
}

/** For widgets with work on its way: the form can't be submitted until they report false. */
export interface PendingEmits {
  (event: 'pending', running: boolean): void
}

export const isShown = (field: FieldRecord): boolean => field.show === undefined || Number(field.show) === 1

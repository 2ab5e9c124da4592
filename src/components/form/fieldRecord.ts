/** The type for the fields of a form. */
import type { Component, StyleValue } from 'vue'
import type { registry } from './registry'
import type { Option } from './types'

export type FieldType = keyof typeof registry | 'custom'

type Widget = (typeof registry)[keyof typeof registry]['widget']
/** The members of all types in the union `T`. */
type Merged<T> = { [K in T extends unknown ? keyof T : never]?: T extends Record<K, infer V> ? V : never }
type OwnProps = Merged<Required<InstanceType<Widget>['$props']>>
/** The form sets these properties of every widget itself. */
type SetByForm = 'align' | 'required' | 'revision'

/** The properties of the row and of its widget. */
interface Row extends Omit<OwnProps, SetByForm | 'option' | 'options'> {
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
  /** The properties of `widget`. */
  props?: object
  labelPosition?: 'left' | 'top'
  labelWidth?: number | string
  style?: StyleValue
  borderBottom?: boolean
  id?: string
}

/** Pickers call their choices `options`, and radios call them `option`. All other fields have neither. */
type Choices =
  | { type: 'select' | 'selectChange'; options?: readonly Option[] }
  | { type: 'radio' | 'checkbox'; option?: readonly Option[] }
  | { type: FieldType }

export type FieldRecord = Row & Choices

export const isShown = (field: FieldRecord): boolean => field.show === undefined || Number(field.show) === 1

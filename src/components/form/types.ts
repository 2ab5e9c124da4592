/** The types for the widgets of a form. */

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

import { cut, lengthOf, phoneIn, phoneOf, plainNumber, withoutInvisible } from '@/utils/written'

type Field = HTMLInputElement | HTMLTextAreaElement

const fieldIn = ({ target }: Event): Field | undefined =>
  target instanceof HTMLTextAreaElement || (target instanceof HTMLInputElement && target.selectionStart !== null)
    ? target
    : undefined

const plainPhone = (text: string) => phoneOf(withoutInvisible(text))

/** Vant's fields for digits have the type `tel`, too. */
const isPhone = ({ type, inputMode }: Field) => inputMode === 'tel' || (type === 'tel' && !inputMode)
const isNumberOrCode = ({ inputMode, autocapitalize }: Field) =>
  inputMode === 'numeric' || inputMode === 'decimal' || autocapitalize === 'characters'

/** Whether a field for numbers contains other signs, such as a blank or a unit. */
const hasOtherSigns = ({ inputMode, value }: Field) => /^(numeric|decimal|tel)$/.test(inputMode) && /[^\d.]/.test(value)

/** The browser's own length limit would cut a pasted number before its blanks are removed, and counts an emoji twice.
 *  So `maxLength` is raised to this value, and the field's real limit is kept in `limits`. */
const LIFTED = 100_000
const limits = new WeakMap<Field, number>()
function limitOf(field: Field): number {
  if (field.maxLength !== LIFTED) {
    limits.set(field, field.maxLength < 0 ? Infinity : field.maxLength)
    if (field.maxLength >= 0) field.maxLength = LIFTED
  }
  return limits.get(field)!
}

/** The length that counts towards a field's limit. The +86, blanks and hyphens of a phone number don't count. */
const sizeOf = (field: Field, text: string) =>
  isPhone(field) ? text.replace(/^(\+|00)?86|[\s-]/g, '').length : lengthOf(text)

/** The text's length before the current input. A stored text may be longer than the field's limit: the user can then
 *  edit it, but not make it longer. */
let before = 0
/** The same without the selected text, which the input replaces. */
let staying = 0
let composing = false

function remember(event: Event) {
  const field = fieldIn(event)
  if (!field || composing) return
  limitOf(field)
  const { value, selectionStart, selectionEnd } = field
  before = sizeOf(field, value)
  staying = sizeOf(field, value.slice(0, selectionStart!) + value.slice(selectionEnd!))
}

function tidy(field: Field): boolean {
  const clean = isPhone(field) ? plainPhone : isNumberOrCode(field) ? plainNumber : (text: string) => text
  const at = field.selectionStart!
  let [head, tail] = [field.value.slice(0, at), field.value.slice(at)]
  if (clean(head + tail) !== head + tail) {
    const whole = clean(head + tail)
    const left = Math.max(0, whole.length - clean(tail).length)
    head = whole.slice(0, left)
    tail = whole.slice(left)
  }
  const limit = limitOf(field)
  const isFull = staying >= limit
  const excess = sizeOf(field, head + tail) - Math.max(limit, before)
  before = staying = 0
  if (excess > 0) {
    // The number may be pasted with its owner's name.
    const phone = isPhone(field) && phoneIn(head + tail)
    if (phone) [head, tail] = [phone, '']
    // Like the browser, this cuts the end of what has just been inserted. But a pasted phone number that is too long
    // stays whole: its beginning would look like another number.
    else if (isFull || !isPhone(field)) head = cut(head, Math.max(0, lengthOf(head) - excess))
  }
  if (head + tail === field.value) return false
  field.value = head + tail
  field.setSelectionRange(head.length, head.length)
  return true
}

/** Corrects typed and pasted text: "１２ 000" becomes "12000" in fields for numbers and codes, and a text is cut at the
 *  field's limit. */
export function tidyFields(): void {
  const first = { capture: true }
  document.addEventListener('beforeinput', remember, first)
  document.addEventListener(
    'focusin',
    ({ target }) => {
      // Vant numbers its fields, and browsers store what was typed by this number: they would offer it in other fields.
      // Text areas aren't stored, and with "off" some phones' keyboards suggest no words.
      if (target instanceof HTMLInputElement && target.id) target.autocomplete ||= 'off'
    },
    first,
  )
  document.addEventListener('compositionstart', (event) => (remember(event), (composing = true)), first)
  document.addEventListener(
    'compositionend',
    (event) => {
      composing = false
      const field = fieldIn(event)
      const lengths = [before, staying] as const
      if (!field || !(tidy(field) || hasOtherSigns(field))) return
      ;[before, staying] = lengths
      field.dispatchEvent(new Event('input', { bubbles: true }))
    },
    first,
  )
  document.addEventListener(
    'input',
    (event) => {
      const field = fieldIn(event)
      if (!field) return
      if (!composing) tidy(field)
      // The form would remove these signs at once. That would end the composition, and the input method would insert its
      // text a second time.
      else if (hasOtherSigns(field)) event.stopPropagation()
    },
    first,
  )
}

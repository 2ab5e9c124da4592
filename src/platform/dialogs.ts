/** Toast, modal and action sheet: one layer above all pages, so that a message survives a navigation. */
import { reactive } from 'vue'
import { cancelled } from './failure'

export interface ToastOptions {
  title: string
  icon?: 'success' | 'error' | 'none'
  duration?: number
  position?: 'center' | 'bottom'
  /** Takes all touches while it shows. */
  mask?: boolean
}

export interface ModalOptions {
  title?: string
  content?: string
  /** What screen readers say after the title. */
  hint?: string
  showCancel?: boolean
  confirmText?: string
  cancelText?: string
  confirmColor?: string
  cancelColor?: string
  /** Shows a text field that starts with `content`. */
  editable?: boolean
  placeholder?: string
  /** The field takes digits only, at most this many. */
  digits?: number
  suffix?: string
  /** A returned message is shown, and the dialog stays open. */
  check?(text: string): string | undefined
  /** A tap beside the dialog closes it without an answer. */
  dismissible?: boolean
}

export interface ModalAnswer {
  confirm: boolean
  /** If `confirm` and `cancel` are both false, the dialog was dismissed. */
  cancel: boolean
  content?: string
}

export interface SheetOptions {
  items: string[]
  title?: string
  /** A tap beside the sheet does not close it. */
  lasting?: boolean
}

interface Asked<O, A> {
  id: number
  options: O
  settle(answer: A): void
}

export const openDialogs = reactive({
  toast: undefined as (ToastOptions & { id: number; lines: string[] }) | undefined,
  modals: [] as Asked<ModalOptions, ModalAnswer>[],
  sheet: undefined as Asked<SheetOptions, number> | undefined,
})

let count = 0
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** What `$showMsg` has shown in this tick. */
let reasons: string[] = []

/** Resolves as soon as the toast shows. */
export async function toast(options: ToastOptions): Promise<void> {
  clearTimeout(toastTimer)
  const lines = [options.title, ...reasons.filter((one) => !options.title.includes(one))]
  openDialogs.toast = { icon: 'success', position: 'center', ...options, id: ++count, lines }
  toastTimer = setTimeout(() => (openDialogs.toast = undefined), options.duration ?? 1500)
}

export const ShowToast = (title: string): void => void toast({ title, icon: 'none' })
export const ShowSuccessToast = (title: string): void => void toast({ title, icon: 'success' })
/** Shows a toast with the reason of a failure, such as the server's message. If another toast follows in the same tick,
 *  it replaces this one and shows the reason as its second line. */
export function $showMsg(title: string): void {
  ShowToast(title)
  reasons = [title]
  setTimeout(() => (reasons = []))
}

export const modal = (options: ModalOptions): Promise<ModalAnswer> =>
  new Promise((resolve) => {
    const id = ++count
    openDialogs.modals.push({
      id,
      options,
      settle(answer) {
        openDialogs.modals = openDialogs.modals.filter((one) => one.id !== id)
        resolve(answer)
      },
    })
  })

export const actionSheet = (options: SheetOptions): Promise<{ index: number }> =>
  new Promise((resolve, reject) => {
    openDialogs.sheet?.settle(-1)
    openDialogs.sheet = {
      id: ++count,
      options,
      settle(index) {
        openDialogs.sheet = undefined
        if (index < 0) reject(cancelled('actionSheet'))
        else resolve({ index })
      },
    }
  })

/** Returns whether there was a dialog or a sheet. A dialog without a cancel button stays open. */
export function closeTopDialog(): boolean {
  const [asked] = openDialogs.modals
  if (asked) {
    if (asked.options.showCancel !== false) asked.settle({ confirm: false, cancel: false })
    return true
  }
  if (!openDialogs.sheet) return false
  openDialogs.sheet.settle(-1)
  return true
}

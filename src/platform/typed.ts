import type { PageInstance } from './pages'

/** The page attribute with the time of the last input. */
const TYPED = 'data-typed'

let letters = 0
export const typedLetters = (): number => letters

export function watchTyping(): void {
  const mark = ({ target }: Event) => (target as Element).closest?.('.page')?.setAttribute(TYPED, `${Date.now()}`)
  document.addEventListener('input', mark, { capture: true, passive: true })

  let length = 0
  const count = (event: Event) => {
    const field = event.target as HTMLInputElement
    // The letters of a pinyin keyboard count once they have become words.
    if (!event.isTrusted || (event as InputEvent).isComposing || !field.matches(':read-write')) return
    const before = length
    length = (field.value ?? field.textContent).length
    if (event.type !== 'focusin') letters += Math.max(0, length - before)
  }
  for (const type of ['focusin', 'input', 'compositionend']) document.addEventListener(type, count, { capture: true })
}

export const hasTypedPage = (): boolean => document.querySelector(`.page[${TYPED}]`) !== null

/** Whether the key belongs to an input method, such as the return key that picks a word. Safari tells it by the key
 *  code alone. */
export const isComposing = (event: KeyboardEvent): boolean => event.isComposing || event.keyCode === 229

export const hasTypedPageBelow = (): boolean => document.querySelector(`.page[inert][${TYPED}]`) !== null

export const lastTyped = ({ body }: PageInstance): number => Number(body?.closest('.page')?.getAttribute(TYPED) ?? 0)

import type { PageInstance } from './pages'

/** The page attribute with the time of the last input. */
const TYPED = 'data-typed'

export function watchTyping(): void {
  const mark = ({ target }: Event) => (target as Element).closest?.('.page')?.setAttribute(TYPED, `${Date.now()}`)
  document.addEventListener('input', mark, { capture: true, passive: true })
}

export const hasTypedPage = (): boolean => document.querySelector(`.page[${TYPED}]`) !== null

/** Whether the key belongs to an input method, such as the return key that picks a word. Safari tells it by the key
 *  code alone. */
export const isComposing = (event: KeyboardEvent): boolean => event.isComposing || event.keyCode === 229

export const hasTypedPageBelow = (): boolean => document.querySelector(`.page[inert][${TYPED}]`) !== null

export const lastTyped = ({ body }: PageInstance): number => Number(body?.closest('.page')?.getAttribute(TYPED) ?? 0)

import type { PageInstance } from './pages'

/** The page attribute with the time of the last input. */
const TYPED = 'data-typed'

export function watchTyping(): void {
  const mark = ({ target }: Event) => (target as Element).closest?.('.page')?.setAttribute(TYPED, `${Date.now()}`)
  document.addEventListener('input', mark, { capture: true, passive: true })
}

export const hasTypedPage = (): boolean => document.querySelector(`.page[${TYPED}]`) !== null

/** Whether the key belongs to an input method, such as the return key that picks a word. For that key Safari sets only
 *  the key code. */
export const isComposing = (event: KeyboardEvent): boolean => event.isComposing || event.keyCode === 229

export const hasTypedPageBelow = (): boolean => document.querySelector(`.page[inert][${TYPED}]`) !== null

const frameOf = ({ body }: PageInstance) => body?.closest('.page')
export const lastTyped = (page: PageInstance): number => Number(frameOf(page)?.getAttribute(TYPED) ?? 0)
export const forgetTyping = (page: PageInstance): void => frameOf(page)?.removeAttribute(TYPED)

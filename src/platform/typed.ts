import type { PageInstance } from './pages'

/** When someone last typed on a page: what such pages hold must outlast a restart of the app and a new login. */
const TYPED = 'data-typed'

export function watchTyping(): void {
  const mark = ({ target }: Event) => (target as Element).closest?.('.page')?.setAttribute(TYPED, `${Date.now()}`)
  document.addEventListener('input', mark, { capture: true, passive: true })
}

export const someoneTyped = (): boolean => document.querySelector(`.page[${TYPED}]`) !== null

/** The key belongs to an input method, as the return that picks a word does; Safari tells it by its code alone. */
export const isComposing = (event: KeyboardEvent): boolean => event.isComposing || event.keyCode === 229

/** On a page under the one on top. */
export const someoneTypedBelow = (): boolean => document.querySelector(`.page[inert][${TYPED}]`) !== null

/** The moment, or 0. */
export const lastTyped = ({ body }: PageInstance): number => Number(body?.closest('.page')?.getAttribute(TYPED) ?? 0)

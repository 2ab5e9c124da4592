import { currentPage } from './pages'

/** Call this after input that fires no `input` event on the page, such as choosing a file. `lastTyped` then counts it
 *  as typing. */
export const markAsEdited = (page = currentPage()): void => void page?.body?.dispatchEvent(new Event('input'))

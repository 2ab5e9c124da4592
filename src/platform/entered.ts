import { currentPage } from './pages'

/** Call this after input that fires no `input` event on the page, such as choosing a file. If a page has had no `input`
 *  event, `keptInput` doesn't keep what the user has entered there. */
export const markAsEdited = (page = currentPage()): void => void page?.body?.dispatchEvent(new Event('input'))

import { currentPage } from './pages'

/** Makes input that fires no `input` event on the page, such as a chosen file, count as typing for `lastTyped`. */
export const markAsEdited = (page = currentPage()): void => void page?.body?.dispatchEvent(new Event('input'))

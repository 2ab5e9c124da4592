import { currentPage } from './pages'

/** Call this after input that fires no `input` event on the page, such as choosing a file. Otherwise the app might
 *  not keep the page's input. */
export const markAsEdited = (page = currentPage()): void => void page?.body?.dispatchEvent(new Event('input'))

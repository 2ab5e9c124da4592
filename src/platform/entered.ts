import { currentPage } from './pages'

/** What is chosen by taps, a file for example, or typed over a page, is input like what is typed on it: that page asks
 *  before it is left. */
export const noteEntered = (page = currentPage()): void => void page?.body?.dispatchEvent(new Event('input'))

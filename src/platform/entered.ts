import { currentPage } from './pages'

/** Marks the page as edited, so that `keptInput` keeps its input for the next visit. Typing does this by itself. Call
 *  this function after other input, such as the choice of a file. */
export const markAsEdited = (page = currentPage()): void => void page?.body?.dispatchEvent(new Event('input'))

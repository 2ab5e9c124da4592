import { currentPage } from './pages'

/** Marks the page as having input that wasn't typed on it, such as a chosen file or a text from a dialog. */
export const markAsEdited = (page = currentPage()): void => void page?.body?.dispatchEvent(new Event('input'))

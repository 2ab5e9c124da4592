import { currentPage } from './pages'

/** What is chosen by taps, a file for example, is input like what is typed: its page asks before it is left. */
export const noteEntered = (): void => void currentPage()?.body?.dispatchEvent(new Event('input'))

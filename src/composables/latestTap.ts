import { currentPage, stayChecker } from '@/platform/pages'

/** Call this at a tap that opens a page only after the server's answer. Open the page only if the returned function
 *  returns true. It returns false after a newer tap of this kind, or if the user has turned to another page, tab or
 *  popup. */
export function latestTap(): () => boolean {
  currentPage()!.moves++
  return stayChecker()
}

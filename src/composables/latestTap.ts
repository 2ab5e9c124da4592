import { currentPage, stayChecker } from '@/platform/pages'

/** Call this at a tap that opens a page only after the server's answer. The returned function tells whether the page
 *  may still open: not after a newer tap or a change of page. */
export function latestTap(): () => boolean {
  currentPage()!.moves++
  return stayChecker()
}

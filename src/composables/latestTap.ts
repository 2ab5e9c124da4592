import { currentPage, stayChecker } from '@/platform/pages'

/** For a tap that opens a page only after the server's answer. The returned function tells whether the page may still
 *  open. */
export function latestTap(): () => boolean {
  currentPage()!.moves++
  return stayChecker()
}

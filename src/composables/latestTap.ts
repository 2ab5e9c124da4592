import { currentPage, stayChecker } from '@/platform/pages'

/** For a tap that opens a page only after the server's answer. The returned function tells whether the page may still
 *  open: not if the user has left, or has tapped another row. */
export function latestTap(): () => boolean {
  currentPage()!.moves++
  return stayChecker()
}

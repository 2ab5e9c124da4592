import { currentPage, staying } from '@/platform/pages'

/** For a tap that opens a page only after the server's answer. The returned function is false once the user has left or
 *  has tapped another row: the page must not open then. */
export function latestTap(): () => boolean {
  currentPage()!.moves++
  return staying()
}

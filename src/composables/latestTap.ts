import { currentPage, staying } from '@/platform/pages'

/** For a tap that opens a page only after an answer. The returned function tells whether it still may: not once the
 *  user has left, or has tapped another row. */
export function latestTap(): () => boolean {
  currentPage()!.moves++
  return staying()
}

import { currentPage, staying } from '@/platform/pages'

/** For a tap that leads on only after an answer. Answers later whether it still may: a further tap, on another row, means
 *  that one. */
export function setOut(): () => boolean {
  currentPage()!.turns++
  return staying()
}

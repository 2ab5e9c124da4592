/** What an author has laid down for the comments on his items. */
import type { Viewer } from '../samples/cast'
import { commentsOn, type Comment } from './comments'
import type { Item } from './news'
import { hasBlocked, isShutOut, isUnnamed } from './newsRights'
import { userOf } from './people'
import { follows } from './relations'

/** The restriction that keeps the reader from commenting, if one does. */
export function closedTo(item: Item, me: Viewer): string | undefined {
  const author = userOf(item.by)!
  // Whoever may comment on an anonymous item doesn't hang on follows: they would tell whose it is.
  if (author.id === me?.id || item.anonymous) return undefined
  if (isShutOut(item, me?.id ?? 0)) return '不允许你评论'
  const isFan = follows.has(me, author.id)
  if (item.restricted && !isFan) return item.restricted
  if (author.comment_user === 1 && !isFan) return '仅粉丝可评论'
  if (author.comment_user === 2 && !follows.has(author, me?.id ?? 0)) return '仅作者关注的人可评论'
  return undefined
}

/** As their author types them, parted by commas. */
export const wordsIn = (typed: string): string[] =>
  typed
    .split(/[,，]/)
    .map((word) => word.trim())
    .filter(Boolean)

/** None on an anonymous item: whoever compared what is refused with an author's other items would find the writer. */
export function bannedWords(item: Item): string[] {
  if (item.anonymous) return []
  const { open_black_word, black_word = '' } = userOf(item.by)!
  return open_black_word ? wordsIn(black_word) : []
}

/** Only its writer still sees a comment with a banned word or by a person whom the author has blocked, and nobody one by
 *  a person he has blocked himself. What others have replied stays. */
export function commentsFor(item: Item, me: Viewer): Comment[] {
  const banned = bannedWords(item)
  const isRefused = ({ by, text }: Comment) =>
    (isShutOut(item, by) && !isUnnamed(item, by)) || banned.some((word) => text.includes(word))
  const isUnwanted = (comment: Comment) =>
    hasBlocked(me, comment.by, item) || (comment.by !== me?.id && isRefused(comment))
  return commentsOn(item).filter((comment) => !isUnwanted(comment))
}

/** The limits that authors set for comments on their items. */
import { commentsOn, type Comment } from './comments'
import type { Item } from './news'
import { hasBlocked, isShutOut, isUnnamed } from './newsRights'
import { userOf, type Viewer } from './people'
import { follows } from './relations'

export function commentRefusal(item: Item, me: Viewer): string | undefined {
  const author = userOf(item.by)!
  // The author's limits don't apply to anonymous items: they would reveal the author.
  if (author.id === me?.id || item.anonymous) return undefined
  if (isShutOut(item, me?.id ?? 0)) return '不允许你评论'
  const isFan = follows.has(me, author.id)
  if (item.restricted && !isFan) return item.restricted
  if (author.comment_user === 1 && !isFan) return '仅粉丝可评论'
  if (author.comment_user === 2 && !follows.has(author, me?.id ?? 0)) return '仅作者关注的人可评论'
  return undefined
}

export const wordsIn = (typed: string): string[] =>
  typed
    .split(/[,，]/)
    .map((word) => word.trim())
    .filter(Boolean)

/** The words that the item's author bans from comments. On anonymous items no words are banned: otherwise users could
 *  recognise the author by the words that are refused. */
export function bannedWords(item: Item): string[] {
  if (item.anonymous) return []
  const { open_black_word, black_word = '' } = userOf(item.by)!
  return open_black_word ? wordsIn(black_word) : []
}

/** The comments that `me` sees. A comment shows only to its own writer if it contains a banned word, or if the item's
 *  author has blocked the comment's writer (`isShutOut`). Neither applies to anonymous items. */
export function commentsFor(item: Item, me: Viewer): Comment[] {
  const banned = bannedWords(item)
  // Below an answer, a block doesn't hide the comments of the question's anonymous asker. Otherwise the answer's author
  // could find out who asked, by blocking users until these comments disappear.
  const isRefused = ({ by, text }: Comment) =>
    (isShutOut(item, by) && !isUnnamed(item, by)) || banned.some((word) => text.includes(word))
  const isUnwanted = (comment: Comment) =>
    hasBlocked(me, comment.by, item) || (comment.by !== me?.id && isRefused(comment))
  return commentsOn(item).filter((comment) => !isUnwanted(comment))
}

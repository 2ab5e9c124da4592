/** What an author has laid down for the comments on his items. */
import type { Viewer } from '../samples/cast'
import { comments, commentsOn, type Comment } from './comments'
import type { Item } from './news'
import { userOf } from './people'
import { follows } from './relations'

/** The restriction that keeps the reader from commenting, if one does. */
export function closedTo(item: Item, me: Viewer): string | undefined {
  const author = userOf(item.by)!
  if (author.id === me?.id) return undefined
  const isFan = follows.has(me, author.id)
  if (item.restricted && !isFan) return item.restricted
  if (author.comment_user === 1 && !isFan) return '仅粉丝可评论'
  if (author.comment_user === 2 && !follows.has(author, me?.id ?? 0)) return '仅作者关注的人可评论'
  return undefined
}

export function bannedWords(item: Item): string[] {
  const { open_black_word, black_word = '' } = userOf(item.by)!
  const words = open_black_word ? black_word.split(/[,，]/) : []
  return words.map((word) => word.trim()).filter(Boolean)
}

/** Only its writer still sees a comment with a banned word, and the replies below it. */
export function commentsFor(item: Item, me: Viewer): Comment[] {
  const banned = bannedWords(item)
  const isHidden = (comment?: Comment): boolean =>
    !!comment &&
    ((comment.by !== me?.id && banned.some((word) => comment.text.includes(word))) ||
      isHidden(comments.get(comment.parent ?? 0)))
  return banned.length ? commentsOn(item).filter((comment) => !isHidden(comment)) : commentsOn(item)
}

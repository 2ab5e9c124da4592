import type { Flag, Id } from './answer'
import type { NewsItem } from './news'
import type { Person } from './user'

interface Reply {
  id: number
  comment_content: string
  is_like: Flag
  like_count: number
  created_at: string
}

/** `comment_user_…`: the author of this reply. `parent_user_…`: the author of the comment or reply that this reply
 *  answers. */
export interface ReplyPreview extends Reply {
  comment_user_id: Id
  comment_user_nickname: string
  comment_user_avatar: string
  comment_parent?: Id
  parent_user_id?: Id
  parent_user_nickname?: string
}

export interface NewsComment extends Reply {
  comment_user: {
    comment_user_id: Id
    comment_user_nickname: string
    comment_user_avatar: string
    /** Place names joined by "-". */
    address?: string
  }
  /** Greater than 0 while pinned. */
  comment_order?: number
  parent_id?: Id
  children?: NewsComment[]
  priview?: ReplyPreview[]
}

/** A comment that the user wrote, or that somebody else wrote on one of the user's items. */
export interface CommentEntry {
  id: number
  comment_content: string
  created_at?: string
  news?: NewsItem
  writer?: Person
  comment_parent_user?: Person
}

/** How many comments disappear when this one is deleted. */
export function countWithReplies(id: Id, comments: NewsComment[]): number {
  const gone = new Set<Id | undefined>([id])
  for (const reply of comments.flatMap(({ priview }) => priview ?? []))
    if (gone.has(reply.comment_parent)) gone.add(reply.id)
  return gone.size
}

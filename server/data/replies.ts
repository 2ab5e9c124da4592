/** Comments and their replies, on news items, listings and projects. */
interface Reply {
  id: number
  /** The id of the comment that a reply answers. */
  parent?: number
}

/** The replies to each comment, by the comment's id. */
export function repliesAmong<T extends Reply>(visible: T[]): Map<number, T[]> {
  const replies = new Map<number, T[]>()
  for (const comment of visible) {
    if (!comment.parent) continue
    const others = replies.get(comment.parent)
    if (others) others.push(comment)
    else replies.set(comment.parent, [comment])
  }
  return replies
}

/** Returns all replies below a comment, at any depth. It uses a loop, since a long chain of replies would be too deep
 *  for a recursion. */
export function repliesBelow<T extends Reply>({ id }: T, replies: Map<number, T[]>): T[] {
  const found: T[] = []
  const open = (replies.get(id) ?? []).toReversed()
  for (let next = open.pop(); next; next = open.pop()) {
    found.push(next)
    open.push(...(replies.get(next.id) ?? []).toReversed())
  }
  return found
}

export function withReplies<T extends Reply>(some: T[], all: T[]): Set<T> {
  const replies = repliesAmong(all)
  const found = new Set<T>()
  for (const one of some) if (!found.has(one)) for (const each of [one, ...repliesBelow(one, replies)]) found.add(each)
  return found
}

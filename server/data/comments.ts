/** Comments on news items, with their replies. */
import { readFileSync } from 'node:fs'
import { passers, residents, speakerOf } from '../samples/cast'
import { Marks } from './reactions'
import { isOut, items, topics, type Item } from './news'
// They are commented on below.
import '../samples/newsSamples'
import { chance, DAY, pick, sequence } from './seed'
import { themes } from '../samples/themes'

export interface Comment {
  id: number
  on: number
  by: number
  text: string
  at: number
  /** The comment that it answers. */
  parent?: number
  pinned?: number
  /** Likes from before the back end started. */
  earlier: number
}

export const commentLikes = new Marks()
const nextComment = sequence(200_001)

export const comments = new Map<number, Comment>()
const byItem = new Map<number, Comment[]>()

export function addComment(values: Omit<Comment, 'id' | 'at' | 'earlier'> & Partial<Comment>): Comment {
  const comment = { id: nextComment(), at: Date.now(), earlier: 0, ...values }
  comments.set(comment.id, comment)
  const known = byItem.get(comment.on)
  if (known) known.push(comment)
  else byItem.set(comment.on, [comment])
  return comment
}

/** All comments and replies of an item, oldest first. */
export const commentsOn = (item: { id: number }): Comment[] => byItem.get(item.id) ?? []

/** Replies by the comment that they answer, oldest first. */
export function repliesAmong(visible: Comment[]): Map<number, Comment[]> {
  const replies = new Map<number, Comment[]>()
  for (const comment of visible) {
    if (!comment.parent) continue
    const others = replies.get(comment.parent)
    if (others) others.push(comment)
    else replies.set(comment.parent, [comment])
  }
  return replies
}

/** Everything said under a comment, each reply with what it led to. A chain of replies may have any length. */
export function below({ id }: Comment, replies: Map<number, Comment[]>): Comment[] {
  const found: Comment[] = []
  const open = (replies.get(id) ?? []).toReversed()
  for (let next = open.pop(); next; next = open.pop()) {
    found.push(next)
    open.push(...(replies.get(next.id) ?? []).toReversed())
  }
  return found
}

/** With everything below it. */
export function removeComment(comment: Comment): void {
  const all = commentsOn({ id: comment.on })
  const gone = new Set([comment, ...below(comment, repliesAmong(all))])
  for (const { id } of gone) comments.delete(id)
  byItem.set(
    comment.on,
    all.filter((one) => !gone.has(one)),
  )
}

/** On articles, on everything else, and in reply. */
const [essays, notes, answers] = readFileSync(new URL('../samples/remarks.txt', import.meta.url), 'utf8')
  .trim()
  .split('\n\n')
  .map((block) => block.split('\n')) as [string[], string[], string[]]

function discuss(item: Item): void {
  const isArticle = item.news_type === 0
  const subject = isArticle ? themes[topics.findIndex(({ id }) => id === item.topics[0])]!.comments : []
  // The first dozen of the notes suit an answer as well.
  const remarks = isArticle ? essays : item.news_type === 4 ? notes.slice(0, 12) : notes
  const popular = item.heat > 4000
  // What stands on the first pages is discussed more, so that it reads like today's news.
  const fresh = Date.now() - item.at < 2 * DAY ? item.heat / 300 : 0
  const count =
    item.news_type === 3 ? 0 : Math.min(subject.length + remarks.length, chance(item.id, 11, popular ? 34 : 9) + fresh)
  const span = Date.now() - item.at
  for (let n = 0; n < count; n++) {
    const at = item.at + (span * (n + 1)) / (count + 2)
    const isPersonal = n < subject.length
    const text = isPersonal ? pick(subject, item.id + n) : pick(remarks, item.id * 7 + n)
    const others = (isPersonal ? passers : [...residents, ...passers]).filter((id) => id !== item.by)
    const by = speakerOf(text, others, item.id * 3 + n * 5)
    if (!by) continue
    const comment = addComment({ on: item.id, by, text, at, earlier: chance(item.id, 20 + n, popular ? 60 : 9) })
    if (chance(comment.id, 1, 4)) continue
    const reply = addComment({
      on: item.id,
      by: chance(comment.id, 2, 2) ? item.by : pick(residents, item.id + n * 11 + 4),
      text: pick(answers, comment.id),
      at: at + span / (count + 4),
      parent: comment.id,
      earlier: chance(comment.id, 3, 6),
    })
    if (chance(reply.id, 4, 3) === 0)
      addComment({ on: item.id, by, text: pick(answers, reply.id + 5), at: reply.at + 60_000, parent: reply.id })
  }
}
items.filter(isOut).forEach(discuss)

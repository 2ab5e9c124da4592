/** Comments on news items, with their replies. */
import { readFileSync } from 'node:fs'
import { newsType } from '../../src/model/news'
import { usersWithoutProfile, usersWithProfile, speakerOf } from '../samples/cast'
import { Marks } from './reactions'
import { isPublished, items, topics, type Item } from './news'
// Loads the sample items, which get their comments below.
import '../samples/newsSamples'
import { withReplies } from './replies'
import { byDay, chance, DAY, pick, sequence } from './seed'
import { commentsFitting, themes } from '../samples/themes'

export interface Comment {
  id: number
  on: number
  by: number
  text: string
  at: number
  /** The id of the comment that a reply answers. */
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
  const replies = byItem.get(comment.on)
  if (replies) replies.push(comment)
  else byItem.set(comment.on, [comment])
  return comment
}

/** Oldest first, with all replies. */
export const commentsOn = (item: { id: number }): Comment[] => byItem.get(item.id) ?? []

export function removeComments(rows: Comment[]): void {
  const touched = [...new Set(rows.map(({ on }) => on))]
  const gone = withReplies(
    rows,
    touched.flatMap((id) => commentsOn({ id })),
  )
  for (const { id } of gone) comments.delete(id)
  for (const id of touched)
    byItem.set(
      id,
      commentsOn({ id }).filter((one) => !gone.has(one)),
    )
}

/** Splits a line of the samples into a comment and the replies that follow it. */
const parted = (line: string) => line.split('｜') as [text: string, ...replies: string[]]

const blocks = readFileSync(new URL('../samples/remarks.txt', import.meta.url), 'utf8')
  .trim()
  .split('\n\n')
  .map((block) => block.split('\n'))
/** `remarks.txt` has one block each for articles, videos, micro-posts, answers and polls. */
const general = new Map([0, 1, 2, 4, 5].map((type, at) => [type, blocks[at]!]))

function discuss(item: Item): void {
  const theme = themes[topics.findIndex(({ id }) => id === item.topics[0])]
  const subject = item.news_type === newsType.article ? commentsFitting(theme!.comments, item.title + item.body) : []
  const remarks = general.get(item.news_type) ?? []
  const popular = item.heat > 4000
  const fresh = Date.now() - item.at < 2 * DAY ? item.heat / 300 : 0
  const count = Math.min(subject.length + remarks.length, chance(item.id, 11, popular ? 34 : 9) + fresh)
  const span = Date.now() - item.at
  const present = new Set([item.by])
  // These steps are primes, and none of them divides the length of `remarks`. So no comment comes twice before all have
  // come once.
  const stride = pick([7, 11, 17, 19, 23, 29, 31, 37], item.id)
  for (let n = 0; n < count; n++) {
    // The newest comments, which stand first, speak of the article.
    const isPersonal = n >= count - subject.length
    const [text, ...replies] = parted(isPersonal ? pick(subject, item.id + n) : pick(remarks, item.id * 7 + n * stride))
    const anybody =
      isPersonal || /我爸|妈妈|家里/.test(text) ? usersWithoutProfile : [...usersWithProfile, ...usersWithoutProfile]
    const others = anybody.filter((id) => !present.has(id))
    const by = speakerOf(text, others, item.id * 3 + n * 5)
    if (!by) continue
    present.add(by)
    let last = addComment({
      on: item.id,
      by,
      text,
      at: byDay(item.at + (span * (n + 1)) / (count + 2)),
      earlier: chance(item.id, 20 + n, popular ? 60 : 9),
    })
    if (chance(last.id, 1, 2)) continue
    for (const [step, reply] of replies.entries()) {
      const speaker = step % 2 ? by : item.by
      if (!speakerOf(reply, [speaker], 0)) break
      last = addComment({
        on: item.id,
        by: speaker,
        text: reply,
        at: byDay(last.at + span / (count + 4) / (step + 1)),
        parent: last.id,
        earlier: chance(last.id, 3, 6),
      })
    }
  }
}
items.filter(isPublished).forEach(discuss)

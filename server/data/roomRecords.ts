/** Records around listings, such as reviews, drafts and valuations. */
import { listingStatus, type AgentReview, type CommentSettings } from '../../src/model/room'
import type { PastValuation } from '../../src/model/valuation'
import type { Bag } from '../../src/api/endpoint'
import { estateComments, estateCommentsOn } from './projects'
import { nextCommentId } from './projectTypes'
import { usersWithoutProfile, speakerOf } from '../samples/cast'
import type { Viewer } from './people'
import { textsFor } from '../samples/homeTexts'
import { showcase } from '../samples/roomSamples'
import { isShutOut } from './roomRights'
import { rowOf, rows } from './rooms'
import type { Room } from './roomTypes'
import { agoWithin, dropFrom, sequence, stamp } from './seed'

interface Draft {
  key: string
  by: number
  /** The agency for which the draft was written; 0 for a home of the writer's own. */
  agency: number
  data: Bag
  create_time: string
}

/** A report about a listing, or a correction to a listing or project. */
interface Submission {
  id: number
  by: number
  /** The uuid of the listing or project. */
  about: string
  content: Bag
  created_at: string
}

const nextId = sequence(71_001)

/** What keepers write about their listings, by the id of the listing's row in the sales centre. */
export const agentReviews = new Map<number, AgentReview>(
  rows
    .filter(
      ({ room, keeper, status }, at) =>
        room?.JYLX === '出售' && room.with_mechanism && keeper && status === listingStatus.onShelf && at % 5 !== 4,
    )
    .map(({ id, room }) => [
      id,
      {
        id: nextId(),
        sales_center_id: id,
        ...textsFor(room!).review(),
      },
    ]),
)

export const saveAgentReview = (review: AgentReview) =>
  void agentReviews.set(Number(review.sales_center_id), { ...review, id: review.id || nextId() })

export const commentRules = new Map<number, CommentSettings>()
export function isForbidden(one: Room, content: string): boolean {
  const rules = commentRules.get(rowOf(one).id)
  return !!rules?.forbidden_flag && rules.forbidden_words.some((word) => content.includes(word))
}
export const commentsFor = (one: Room, me: Viewer) =>
  estateCommentsOn(one.uuid, me).filter(
    ({ by, content }) => !isForbidden(one, content) && (by === me?.id || !isShutOut(one, by)),
  )

const others = rows.filter(({ room, status }) => room && room !== showcase && status === listingStatus.onShelf)
const discussed = [showcase, showcase, showcase, ...others.flatMap(({ room }, at) => (at % 3 === 1 ? [] : room!))]
for (const [at, room] of discussed.entries()) {
  const content = textsFor(room).remark()
  const by = content && speakerOf(content, usersWithoutProfile, at)
  if (by)
    estateComments.push({
      id: nextCommentId(),
      on: room.uuid,
      by,
      content,
      created_at: agoWithin(room, 1 + at * 0.5),
      likes: (at * 5) % 12,
    })
}

/** Oldest first: pages offer the last one. */
export const drafts: Draft[] = []
/** Whether the user may open this draft. Drafts contain owners' names and phone numbers, so the writer of an agency's
 *  draft may open it only while acting for that agency. */
const isOwn = (me: { id: number }, acting: number) => (draft: Draft) => draft.by === me.id && draft.agency === acting
export const draftsOf = (me: { id: number }, acting: number) => drafts.filter(isOwn(me, acting))
export const dropDraft = (me: { id: number }, acting: number, key?: string) =>
  dropFrom(drafts, (draft) => draft.key === key && isOwn(me, acting)(draft))
export function saveDraft(me: { id: number }, agency: number, data: Bag, key?: string): Draft {
  dropDraft(me, agency, key)
  const draft = { key: key || `draft-${nextId()}`, by: me.id, agency, data, create_time: stamp() }
  drafts.push(draft)
  return draft
}

export const valuations: (PastValuation & { by: number })[] = []
export const keepValuation = (
  valuation: Omit<PastValuation, 'id' | 'created_at'> & { by: number },
  created_at = stamp(),
) => void valuations.unshift({ ...valuation, id: nextId(), created_at })

export const submissions: Submission[] = []
export const addSubmission = (by: number, about: string, content: Bag) =>
  void submissions.unshift({ id: nextId(), by, about, content, created_at: stamp() })

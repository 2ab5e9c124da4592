/** Who may read, know and change a news item. */
import type { Viewer } from '../samples/cast'
import { isOut, itemOf, items, purchases, topicOf, uninteresting, type Item, type Tag } from './news'
import { apart, blocks, follows, unsignedBlocks } from './relations'

/** Its author changes and deletes it, and reads its figures. */
export const isMine = (item: Item, me: Viewer) => item.by === me?.id

/** What a reader may open. Who has paid for it may, whatever its author sets later. */
export const mayRead = (item: Item | undefined, me: Viewer): item is Item =>
  !!item &&
  !item.deleted &&
  (isMine(item, me) ||
    purchases.has(me, item.id) ||
    (isOut(item) && (item.view_scope !== 3 || follows.has(me, item.by))))

/** What an answer is called for those who may not open its question. */
export const UNTOLD = '仅粉丝可见的提问'
const untold = (item: Item, me: Viewer): Item | undefined => {
  const question = itemOf(item.question)
  return question && !mayRead(question, me) ? question : undefined
}
/** An answer bears its question's title for whoever may open that. The one of its day is left when the question is gone. */
export const titleOf = (item: Item, me: Viewer): string =>
  untold(item, me) ? UNTOLD : (itemOf(item.question)?.title ?? item.title)

/** The question's title is also a topic of its answers. */
export const topicsOf = (item: Item, me: Viewer) =>
  item.topics.flatMap((id) => topicOf(id) ?? []).filter(({ title }) => title !== untold(item, me)?.title)

/** Paid content is whole for its author and its buyers. */
export const isPaidFor = (item: Item, me: Viewer) => !item.price || isMine(item, me) || purchases.has(me, item.id)

/** A collection of works is its author's. */
export const ownsTag = ({ uid }: Tag, me: Viewer) => uid === me?.id

/** A comment goes at the wish of its writer or of the item's author. */
export const mayErase = ({ by, on }: { by: number; on: number }, me: Viewer) =>
  !!me && [by, itemOf(on)?.by].includes(me.id)

/** An anonymous writer is known only to himself. */
export const isUnsigned = (item: Item, me: Viewer) => !!item.anonymous && !isMine(item, me)

/** Who has written an item without a name, or has asked what it answers, stays unknown in the talk below it. */
export function isUnnamed(item: Item, by: number): boolean {
  if (item.by === by) return !!item.anonymous
  if (!item.question) return false
  const question = itemOf(item.question)
  return item.asker === by || (question?.by === by && !!question.anonymous)
}
/** Whether the viewer has blocked who speaks there. Nameless words that went with the block of a person would be known as
 *  theirs. */
export const hasBlocked = (me: Viewer, by: number, item?: Item) =>
  (item && isUnnamed(item, by) ? unsignedBlocks : blocks).has(me, by)

/** Whom its author has blocked isn't heard under a signed item by any of its readers. Under an anonymous one this would
 *  tell whose it is. */
export const isShutOut = (item: Item, by: number) => !item.anonymous && blocks.has({ id: item.by }, by)

/** What a reader meets where he hasn't asked for this very item: nothing of somebody with whom there is a block. */
export const isMet = (item: Item, me: Viewer) =>
  isOut(item) &&
  mayRead(item, me) &&
  // An anonymous item that went with the block of a person would be known as theirs.
  !(item.anonymous ? unsignedBlocks.has(me, item.by) : apart(me, { id: item.by }))

/** What belongs into a reader's feeds. */
export const isWanted = (item: Item, me: Viewer) => isMet(item, me) && !uninteresting.has(me, item.id)

/** What a reader finds in a collection. */
export const filedIn = (tag: number, me: Viewer): Item[] =>
  items.filter((item) => item.tag === tag && isMet(item, me) && !isUnsigned(item, me))

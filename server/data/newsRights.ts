/** Who may read and change a news item, and who sees its author. */
import { viewScope } from '../../src/model/publish'
import type { Viewer } from './people'
import { isPublished, itemOf, items, purchases, topicOf, hiddenItems, type Item, type Tag } from './news'
import { apart, blocks, follows, anonymousBlocks } from './relations'

export const isMine = (item: Item, me: Viewer) => item.by === me?.id

/** Buyers may still open an item that is now for followers only. */
export const mayRead = (item: Item | undefined, me: Viewer): item is Item =>
  !!item &&
  !item.deleted &&
  (isMine(item, me) ||
    purchases.has(me, item.id) ||
    (isPublished(item) && (item.view_scope !== viewScope.followers || follows.has(me, item.by))))

/** The title of an answer for readers who may not open its question. */
export const HIDDEN_QUESTION = '仅粉丝可见的提问'
const hiddenQuestion = (item: Item, me: Viewer): Item | undefined => {
  const question = itemOf(item.question)
  return question && !mayRead(question, me) ? question : undefined
}
export const titleOf = (item: Item, me: Viewer): string =>
  hiddenQuestion(item, me) ? HIDDEN_QUESTION : (itemOf(item.question)?.title ?? item.title)

/** An answer's topics can include the question's title. Readers who may not open the question don't get that topic. */
export const topicsOf = (item: Item, me: Viewer) =>
  item.topics.flatMap((id) => topicOf(id) ?? []).filter(({ title }) => title !== hiddenQuestion(item, me)?.title)

export const isPaidFor = (item: Item, me: Viewer) => !item.price || isMine(item, me) || purchases.has(me, item.id)

export const ownsTag = ({ uid }: Tag, me: Viewer) => uid === me?.id

export const mayDeleteComment = ({ by, on }: { by: number; on: number }, me: Viewer) =>
  !!me && [by, itemOf(on)?.by].includes(me.id)

/** Whether the viewer must not learn who has written the item. False for the author. */
export const isUnsigned = (item: Item, me: Viewer) => !!item.anonymous && !isMine(item, me)

/** Whether the user `by` appears without a name in the item's comments and likes. True if this user is the item's
 *  anonymous author or, if the item is an answer, the anonymous asker of the question. */
export function isUnnamed(item: Item, by: number): boolean {
  if (item.by === by) return !!item.anonymous
  if (!item.question) return false
  const question = itemOf(item.question)
  return item.asker === by || (question?.by === by && !!question.anonymous)
}
/** Whether `me` has blocked the user `by`. If this user is anonymous on `item`, ordinary blocks don't count: otherwise
 *  `me` could find out who the user is by blocking people until the anonymous text disappears. */
export const hasBlocked = (me: Viewer, by: number, item?: Item) =>
  (item && isUnnamed(item, by) ? anonymousBlocks : blocks).has(me, by)

/** Whether the item's author has blocked the user `by`, who then can't comment or answer. Always false for anonymous
 *  items: a refusal would reveal the author to the blocked user. */
export const isShutOut = (item: Item, by: number) => !item.anonymous && blocks.has({ id: item.by }, by)

/** Whether lists may show the item to the viewer. */
export const isListedFor = (item: Item, me: Viewer) =>
  isPublished(item) &&
  mayRead(item, me) &&
  !(item.anonymous ? anonymousBlocks.has(me, item.by) : apart(me, { id: item.by }))

/** Whether the item belongs in the reader's feeds. */
export const isWanted = (item: Item, me: Viewer) => isListedFor(item, me) && !hiddenItems.has(me, item.id)

export const itemsTagged = (tag: number, me: Viewer): Item[] =>
  items.filter((item) => item.tag === tag && isListedFor(item, me) && !isUnsigned(item, me))

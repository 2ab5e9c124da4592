/** Who may read and change a news item, and who sees its author. */
import { viewScope } from '../../src/model/publish'
import type { Viewer } from '../samples/cast'
import { isPublished, itemOf, items, purchases, topicOf, hiddenItems, type Item, type Tag } from './news'
import { apart, blocks, follows, anonymousBlocks } from './relations'

/** Only its author changes and deletes an item, and reads its figures. */
export const isMine = (item: Item, me: Viewer) => item.by === me?.id

/** Whether the reader may open the item. Buyers still may when the author restricts it later. */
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
/** An answer shows the title of its question, or `HIDDEN_QUESTION` if the reader may not open the question. If the
 *  question is deleted, the title that was stored with the answer remains. */
export const titleOf = (item: Item, me: Viewer): string =>
  hiddenQuestion(item, me) ? HIDDEN_QUESTION : (itemOf(item.question)?.title ?? item.title)

/** The question's title is also a topic of its answers. Readers who may not open the question don't see that topic. */
export const topicsOf = (item: Item, me: Viewer) =>
  item.topics.flatMap((id) => topicOf(id) ?? []).filter(({ title }) => title !== hiddenQuestion(item, me)?.title)

/** Authors and buyers get paid content in full. */
export const isPaidFor = (item: Item, me: Viewer) => !item.price || isMine(item, me) || purchases.has(me, item.id)

/** A collection of works belongs to its author. */
export const ownsTag = ({ uid }: Tag, me: Viewer) => uid === me?.id

/** The writer of a comment and the author of the item may delete the comment. */
export const mayDeleteComment = ({ by, on }: { by: number; on: number }, me: Viewer) =>
  !!me && [by, itemOf(on)?.by].includes(me.id)

/** Whether the viewer must not learn who has written the item. False for the author. */
export const isUnsigned = (item: Item, me: Viewer) => !!item.anonymous && !isMine(item, me)

/** Whether a commenter stays anonymous below the item: as its anonymous author, or as the anonymous asker of the
 *  question that it answers. */
export function isUnnamed(item: Item, by: number): boolean {
  if (item.by === by) return !!item.anonymous
  if (!item.question) return false
  const question = itemOf(item.question)
  return item.asker === by || (question?.by === by && !!question.anonymous)
}
/** Whether the viewer has blocked the commenter. Anonymous comments have a block list of their own: if they vanished
 *  when a person is blocked, they would reveal that person. */
export const hasBlocked = (me: Viewer, by: number, item?: Item) =>
  (item && isUnnamed(item, by) ? anonymousBlocks : blocks).has(me, by)

/** Whether the item's author has blocked this user. Other readers then don't see the user's comments on the item.
 *  Blocks don't count on anonymous items: their effect would reveal the author. */
export const isShutOut = (item: Item, by: number) => !item.anonymous && blocks.has({ id: item.by }, by)

/** Whether the item may turn up in feeds, searches and lists: it is published, the reader may open it, and neither the
 *  reader nor the author has blocked the other. */
export const isListedFor = (item: Item, me: Viewer) =>
  isPublished(item) &&
  mayRead(item, me) &&
  // If anonymous items vanished when a person is blocked, they would reveal that person.
  !(item.anonymous ? anonymousBlocks.has(me, item.by) : apart(me, { id: item.by }))

/** Whether the item belongs in the reader's feeds. */
export const isWanted = (item: Item, me: Viewer) => isListedFor(item, me) && !hiddenItems.has(me, item.id)

/** The items of a collection that the reader may see. */
export const itemsTagged = (tag: number, me: Viewer): Item[] =>
  items.filter((item) => item.tag === tag && isListedFor(item, me) && !isUnsigned(item, me))

/** Blocks authors, and removes their items from open lists. */
import type { Ref } from 'vue'
import { userBlockNews } from '@/api/lookup'
import { userBlock } from '@/api/news'
import type { Id } from '@/model/answer'
import { authorOf, type Entry } from '@/model/feed'
import { bus, useBus } from '@/platform/bus'
import { modal } from '@/platform/dialogs'
import { sameId } from '@/utils/sameId'

export async function confirmBlockAuthor(): Promise<boolean> {
  const { confirm } = await modal({
    title: '确认拉黑该作者？',
    content: '拉黑后，将不再看到该作者的内容，也不会收到该作者的任何消息。',
  })
  return confirm
}

/** A blocked author, a single item, or both. `author` is missing if the user has deleted the item or has blocked its
 *  anonymous writer. */
interface Dropped {
  author?: Id
  uuid?: string
}
/** Removes a blocked author's items, or a single item, from open lists. Open pages also show that the user no longer
 *  follows the author, since the block has ended that. */
export function dropFromPages(dropped: Dropped): void {
  const { author: uid } = dropped
  bus.emit('itemsDropped', dropped)
  if (uid) bus.emit('followCancel', { uid })
}

export async function block(author: Id): Promise<void> {
  await userBlockNews({ block_uid: author })
  dropFromPages({ author })
}

export async function blockWriterOf(uuid: string): Promise<void> {
  const { block_uid: author } = await userBlock({ new: uuid })
  dropFromPages({ author, uuid })
}

export const onDropped = (hear: (isDropped: (entry: Entry) => boolean) => void): void =>
  useBus('itemsDropped', ({ author, uuid }: Dropped) =>
    hear((entry) => (!!author && sameId(authorOf(entry), author)) || (!!uuid && entry.uuid === uuid)),
  )

export const removeDropped = <T extends Entry>(list: Ref<T[]>): void =>
  onDropped((isDropped) => (list.value = list.value.filter((entry) => !isDropped(entry))))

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

interface Blocked {
  author?: Id
  /** A single item to remove. `author` is missing if the user has deleted the item, or has blocked its anonymous
   *  writer. */
  uuid?: string
}
/** Removes a blocked author's items, or a single item, from open lists. Open pages also show that the user no longer
 *  follows the author, since the block has ended that. */
export function dropFromPages(blocked: Blocked): void {
  const { author: uid } = blocked
  bus.emit('userBlocked', blocked)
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

export const onBlocked = (hear: (isTheirs: (entry: Entry) => boolean) => void): void =>
  useBus('userBlocked', ({ author, uuid }: Blocked) =>
    hear((entry) => (!!author && sameId(authorOf(entry), author)) || (!!uuid && entry.uuid === uuid)),
  )

export const dropBlocked = <T extends Entry>(list: Ref<T[]>): void =>
  onBlocked((isTheirs) => (list.value = list.value.filter((entry) => !isTheirs(entry))))

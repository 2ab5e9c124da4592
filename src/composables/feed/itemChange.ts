/** What a reader does to an item on one page shows on every other page that has it. */
import { change } from '@/composables/action'
import type { FeedItem } from '@/model/feed'
import { bus, useBus } from '@/platform/bus'
import { isOn, toNum } from '@/utils/flags'

export interface ItemChange {
  uuid: string
  like?: boolean
  collect?: boolean
  /** How many comments have come or gone. */
  comments?: number
}
export const tellItemChange = (made: ItemChange): void => bus.emit('itemChange', made)

const marks = { like: ['is_like', 'like_number'], collect: ['is_follow', 'collection_number'] } as const

/** Keeps the cards of a feed up to date. The one that was tapped shows it already. */
export const useItemChanges = (items: () => readonly FeedItem[]): void =>
  useBus('itemChange', ({ uuid, comments = 0, ...switched }: ItemChange) => {
    for (const item of items().filter((one) => one.uuid === uuid)) {
      item.comment_number = toNum(item.comment_number) + comments
      for (const kind of ['like', 'collect'] as const) {
        const [flag, count] = marks[kind]
        const on = switched[kind]
        if (on !== undefined && isOn(item[flag]) !== on)
          change(item, { [flag]: on, [count]: Math.max(0, toNum(item[count]) + (on ? 1 : -1)) })
      }
    }
  })

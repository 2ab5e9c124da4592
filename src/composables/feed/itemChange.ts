/** The event that tells all open pages about a like, a collect or a comment on an item. */
import { changeFields } from '@/composables/action'
import type { FeedItem } from '@/model/feed'
import { bus, useBus } from '@/platform/bus'
import { isOn, toNum } from '@/utils/flags'

export interface ItemChange {
  uuid: string
  like?: boolean
  collect?: boolean
  /** By how much the number of comments has changed. */
  comments?: number
}
export const tellItemChange = (made: ItemChange): void => bus.emit('itemChange', made)

type Marks<T> = Record<'like' | 'collect', readonly [flag: keyof T, count?: keyof T]>

/** Updates `items` when the user changes a like or a collect on any page. */
export const useMarkChanges = <T extends { uuid?: string }>(items: () => readonly (T | undefined)[], marks: Marks<T>) =>
  useBus('itemChange', ({ uuid, ...made }: ItemChange) => {
    for (const item of items())
      for (const kind of ['like', 'collect'] as const) {
        const [flag, count] = marks[kind]
        const on = made[kind]
        if (item?.uuid !== uuid || on === undefined || isOn(item[flag]) === on) continue
        const counted = count && { [count]: Math.max(0, toNum(item[count]) + (on ? 1 : -1)) }
        changeFields(item, { [flag]: on, ...counted } as Partial<T>)
      }
  })

export function useItemChanges(items: () => readonly FeedItem[]): void {
  useMarkChanges(items, { like: ['is_like', 'like_number'], collect: ['is_follow', 'collection_number'] })
  useBus('itemChange', ({ uuid, comments = 0 }: ItemChange) => {
    for (const item of items()) if (item.uuid === uuid) item.comment_number = toNum(item.comment_number) + comments
  })
}

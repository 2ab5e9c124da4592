import { SecondBusinessEdit, SecondRoomEdit } from '@/api/room'
import { busy } from '@/composables/busy'
import { useBackToPool } from '@/composables/pool'
import { isHome } from '@/model/houseFacts'
import type { ListingKind } from '@/model/listingEntry'

/** Stores the changes of a listing and returns to the pool below, which loads anew. */
export function useListingSave() {
  const backToPool = useBackToPool()
  return async (kind: ListingKind, changes: NonNullable<Parameters<typeof SecondRoomEdit>[0]>) => {
    const send = isHome(kind) ? SecondRoomEdit : SecondBusinessEdit
    if (await busy('保存中', () => send(changes), { done: '保存成功' })) backToPool()
  }
}

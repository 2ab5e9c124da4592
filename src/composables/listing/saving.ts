import { SecondBusinessEdit, SecondRoomEdit } from '@/api/room'
import { useAct } from '@/composables/action'
import { useBackToPool } from '@/composables/pool'
import { isHome } from '@/model/houseFacts'
import type { ListingKind } from '@/model/listingEntry'

/** Stores the changes of a listing and returns to the pool below, which loads anew. */
export function useListingSave() {
  const act = useAct()
  const backToPool = useBackToPool()
  return async (kind: ListingKind, changes: NonNullable<Parameters<typeof SecondRoomEdit>[0]>) => {
    const send = isHome(kind) ? SecondRoomEdit : SecondBusinessEdit
    if (await act(() => send(changes), { busy: '保存中', done: '保存成功' })) backToPool()
  }
}

/** The last change of comment rules: an earlier visit may still be sending it. */
export const commentRules = { saving: Promise.resolve(true) }

import { ershoufangRoom } from '@/api/broker'
import { SecondBusinessEdit, SecondRoomEdit } from '@/api/room'
import { useAct } from '@/composables/action'
import { useBackToPool } from '@/composables/pool'
import { isHome } from '@/model/houseFacts'
import { detailFormOf, sharedLists, type ListingForm, type ListingKind } from '@/model/listingEntry'
import { changedLists, joinedLists } from '@/utils/changesOf'

const editOf = (kind: ListingKind) => (isHome(kind) ? SecondRoomEdit : SecondBusinessEdit)

type Changes = Omit<NonNullable<Parameters<typeof SecondRoomEdit>[0]>, 'id'>

/** Stores the changes of a listing and returns to the pool below, which loads anew. */
export function useListingSave() {
  const act = useAct()
  const backToPool = useBackToPool()
  return async (id: string, form: ListingForm, loaded: ListingForm, changesIn: (form: ListingForm) => Changes) => {
    async function send() {
      const lists = changedLists(sharedLists, form, loaded)
      if (Object.keys(lists).length) {
        const { data, sales } = await ershoufangRoom({ ershoufang: id })
        const stored = { ...detailFormOf(data), economic_man: sales.economic_man }
        form = { ...form, ...joinedLists(form, lists, stored) }
      }
      await editOf(form)({ ...changesIn(form), id })
    }
    if (await act(send, { busy: '保存中', done: '保存成功' })) backToPool()
  }
}

/** The last change of comment rules: an earlier visit may still be sending it. */
export const commentRules = { saving: Promise.resolve(true) }

import { roomRoomDetailExt, userLike, userUnlike } from '@/api/user'
import { contactPerson } from '@/composables/chat/contact'
import { useLoad } from '@/composables/load'
import { accepted, useAct } from '@/composables/action'
import type { Person, StaffRow } from '@/model/user'
import { Viflogin } from '@/store/login'
import { isOn } from '@/utils/flags'
import { pause } from '@/utils/pause'

/** A quick second tap would take the like back. */
const THROTTLE = 500

/** An agency's members who have a picture. Their likes are the server's count, read anew after each change. */
export function useStaff(which: Parameters<typeof roomRoomDetailExt>[0] | undefined) {
  const act = useAct()
  const staff = useLoad(
    () => which && roomRoomDetailExt(which).then(({ data }) => data?.filter(({ info }) => info?.user?.avatar)),
    // The agency's card and its staff page show the same likes.
    { everyShow: true },
  )

  async function like({ info: { user }, is_like }: StaffRow) {
    if (!Viflogin()) return
    await act(
      async () => {
        const throttled = pause(THROTTLE)
        if (await accepted(() => (isOn(is_like) ? userUnlike : userLike)({ uid: user.id }))) await staff.reload()
        await throttled
      },
      { of: user.id },
    )
  }

  return { staff, like }
}

/** A chat without a card. Who has no `uid` has no account to reach. */
export const chatWithAgent = (user?: Person) => contactPerson({ ...user, u_number: user?.uid ? user.u_number : '' })

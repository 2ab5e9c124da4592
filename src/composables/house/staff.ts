import { roomRoomDetailExt, userLike, userUnlike } from '@/api/user'
import { contactPerson } from '@/composables/chat/contact'
import { useLoad } from '@/composables/load'
import { accepted, useAct } from '@/composables/action'
import type { Person, StaffRow } from '@/model/user'
import { Viflogin } from '@/store/login'
import { isOn } from '@/utils/flags'
import { pause } from '@/utils/pause'

/** The shortest time between two taps on a person's like button, in ms: a quick second tap would undo the first. */
const THROTTLE = 500

/** An agency's members who have a picture. With `center_id`, the id of a listing's entry in the sales centre, these are
 *  only the members who look after this listing. `like` likes a member or takes the like back. */
export function useStaff(which: Parameters<typeof roomRoomDetailExt>[0] | undefined) {
  const act = useAct()
  const staff = useLoad(
    () => which && roomRoomDetailExt(which).then(({ data }) => data?.filter(({ info }) => info?.user?.avatar)),
    // The members load again on every return: the user may have liked one on another page.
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

/** Opens a chat with an agent, but sends no message. An agent without a `uid` has no account: then a toast says so. */
export const chatWithAgent = (user?: Person) => contactPerson({ ...user, u_number: user?.uid ? user.u_number : '' })

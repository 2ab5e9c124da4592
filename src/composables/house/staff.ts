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

/** Loads an agency's members who have a picture. If `which` has a `center_id`, it loads only those who look after that
 *  listing: `center_id` is the id of the listing's entry in the sales centre. `like` likes a member or takes the like
 *  back. */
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

/** Opens a chat with an agent. An agent without a `uid` has no account: `contactPerson` then shows an error. */
export const chatWithAgent = (user?: Person) => contactPerson(user?.uid ? user : undefined)

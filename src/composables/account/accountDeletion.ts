import { logoffConfirm } from '@/api/user'
import { request } from '@/platform/network'
import { useStore } from '@/store'
import { endSession } from '@/store/logInOut'
import { isDeletionDue } from '@/utils/deletion'
import { updateUserInfo } from './account'

export async function completeDeletion(): Promise<void> {
  await logoffConfirm()
  endSession()
}

/** The time of the host that the app comes from. If the back end is on another host, browsers hide this header of its
 *  answers. */
const serverTime = async () => Date.parse((await request({ url: '/' })).header.get('date')!)

/** Deletes the account if the user has requested its deletion and the waiting time is over. The phone's clock may be
 *  wrong, so the server's time is checked, too. The user record is loaded again before the deletion: the user may have
 *  withdrawn the request on another phone. */
export async function completeDueDeletion(): Promise<void> {
  const { userinfo } = useStore().user
  if (!userinfo?.logoff_time || !isDeletionDue(userinfo.logoff_time, Date.now())) return
  const asked = (await updateUserInfo())?.data.logoff_time
  const now = await serverTime().catch(() => NaN)
  if (asked && isDeletionDue(asked, now)) await completeDeletion()
}

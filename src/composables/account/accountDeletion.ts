import { logoffConfirm } from '@/api/user'
import { request } from '@/platform/network'
import { settings } from '@/settings'
import { useStore } from '@/store'
import { endSession } from '@/store/logInOut'
import { isDeletionDue } from '@/utils/deletion'
import { updateUserInfo } from './account'
import { openUniImMessage } from '@/composables/chat/chat'

export async function completeDeletion(): Promise<void> {
  await logoffConfirm()
  endSession()
  openUniImMessage()
}

const serverTime = async () =>
  Date.parse((await request({ url: `${settings.apiHost}/app/v2/review` })).header.get('date')!)

/** Completes a requested deletion of the account if its time has come by the phone's clock and the server's. It first
 *  checks that the request wasn't withdrawn on another phone. */
export async function completeDueDeletion(): Promise<void> {
  const { userinfo } = useStore().user
  if (!userinfo?.logoff_time || !isDeletionDue(userinfo.logoff_time, Date.now())) return
  const asked = (await updateUserInfo())?.data.logoff_time
  const now = await serverTime().catch(() => NaN)
  if (asked && isDeletionDue(asked, now)) await completeDeletion()
}

import { QUIET } from '@/api/client'
import { exitLogin } from '@/api/user'
import { bus } from '@/platform/bus'
import { modal, ShowToast } from '@/platform/dialogs'
import { account } from '@/platform/cloud'
import { replaceAll } from '@/platform/pages'
import { endSession } from '@/store/handover'
import { Viflogin } from '@/store/login'

/** The home page, as the only page: a second one would carry out every switch of identity again. */
export const startOver = () => replaceAll('/pages/home/homePage/index')

export function signOut(): void {
  account.signOut()
  // The call sets out with the credential; leaving works whatever comes of it, and without a connection too.
  exitLogin(undefined, QUIET).catch(() => {})
  endSession()
  bus.emit('datasUpdate')
}

export async function logOut(): Promise<void> {
  if (!Viflogin() || !(await modal({ content: '你确定要退出登录吗？' })).confirm || !Viflogin()) return
  signOut()
  await startOver()
  ShowToast('退出登录成功')
}

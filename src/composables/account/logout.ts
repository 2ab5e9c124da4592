import { QUIET } from '@/api/client'
import { exitLogin } from '@/api/user'
import type { UserInfo } from '@/model/user'
import { bus } from '@/platform/bus'
import { modal, ShowToast } from '@/platform/dialogs'
import { cloudAccount } from '@/platform/cloud'
import { openPages, replaceAll } from '@/platform/pages'
import { useStore } from '@/store'
import { endSession } from '@/store/logInOut'
import { Viflogin } from '@/store/login'
import { changeSession, dropSession, storedSession } from '@/store/session'
import { unsentWarning } from './unsentWarning'

/** Opens the home page and closes all other pages, including an older home page. Each open home page listens for
 *  switches of the identity, so two of them would carry out each switch twice. */
export const openHomeOnly = () => replaceAll('/pages/home/homePage/index')

function signOut(end: () => void): void {
  cloudAccount.signOut()
  // Sent before the session ends, because it needs the credential.
  exitLogin(undefined, QUIET).catch(() => {})
  end()
  bus.emit('datasUpdate')
}

/** Logs out a user who has left an agency. Unlike `logOut`, it keeps unsent input for the user's next login.
 *  Call it within `switchingIdentity`: otherwise the change of identity restarts the app. */
export function signOutOfAgency(): void {
  const store = useStore()
  store.forgetSearches()
  const userinfo: UserInfo = { ...store.user.userinfo!, mechanism: [] }
  store.setUser({ ...store.user, userinfo })
  changeSession({ userinfo }, storedSession())
  signOut(dropSession)
  // The pages between the lowest and this one may show the agency's records, so they are closed.
  for (const page of openPages().slice(1, -1)) void page.back(1, {}, 'system')
  ShowToast('成功退出机构')
}

export async function logOut(): Promise<void> {
  if (!Viflogin()) return
  if (!(await modal({ content: `${unsentWarning('退出')}你确定要退出登录吗？` })).confirm || !Viflogin()) return
  signOut(endSession)
  await openHomeOnly()
  ShowToast('退出登录成功')
}

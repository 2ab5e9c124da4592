/** Tells whether a user is logged in, and opens the login page. */
import { ShowToast } from '@/platform/dialogs'
import { currentPage, push } from '@/platform/pages'
import { closeAllScreens } from '@/platform/present'
import { storage } from '@/platform/storage'

export const isLoggedIn = (): boolean => Boolean(storage.get('user'))

export function openLogin(): void {
  if (currentPage()?.route === 'pages/login/phone') return
  // A login can end by itself, while the user is writing a comment, for example.
  closeAllScreens()
  void push('/pages/login/phone')
}

/** Returns whether the user is logged in. If not, it shows a notice and then the login page. */
export function Viflogin(): boolean {
  if (isLoggedIn()) return true
  ShowToast('你当前未登录')
  setTimeout(openLogin, 500)
  return false
}

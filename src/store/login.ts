/** Tells whether a user is logged in, and opens the login page. */
import { ShowToast } from '@/platform/dialogs'
import { currentPage, push } from '@/platform/pages'
import { storage } from '@/platform/storage'

export function isLoggedIn(): boolean {
  try {
    return Boolean(storage.get('user'))
  } catch {
    return false
  }
}

export function openLogin(): void {
  if (currentPage()?.route !== 'pages/login/phone') void push('/pages/login/phone')
}

/** Returns whether the user is logged in. If not, it shows a notice and then the login page. */
export function Viflogin(): boolean {
  if (isLoggedIn()) return true
  ShowToast('你当前未登录')
  setTimeout(openLogin, 500)
  return false
}

import { hasTypedPageBelow } from '@/platform/typed'
import { tabUserId } from '@/store/session'
import { hasUnsent } from '@/store/unsent'
import { hasKeptInput } from '../keptInput'

/** Names what the user has typed but not sent, since a logout or another user's login deletes it. The result is empty
 *  if there is nothing. */
export function unsentWarning(act: '退出' | '登录', user?: string): string {
  // If the session has expired, the user's forms may still be open below the login page.
  const isOpen = user === tabUserId() && hasTypedPageBelow()
  const messages = hasUnsent(user) ? `聊天中还有没发出的消息，${act}后会被清除。` : ''
  const forms = isOpen || hasKeptInput('', user) ? `填写的内容还没有提交，${act}后会被清除。` : ''
  return messages + forms
}

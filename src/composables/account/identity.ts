/** Switches the identity: users act as a person or for one of their agencies. */
import { changeOrganize, changeOrganize2 } from '@/api/organize'
import type { Id } from '@/model/answer'
import type { Membership } from '@/model/user'
import { bus } from '@/platform/bus'
import { currentPage, openPages } from '@/platform/pages'
import { failureText } from '@/utils/answers'
import { ShowSuccessToast, ShowToast } from '@/platform/dialogs'
import { switchCredential, updateUserInfo } from './account'
import { openUniImMessage } from '@/composables/chat/chat'
import { switchingIdentity } from '@/store/session'

async function continueWith(credential: Promise<string>) {
  const ended = currentPage()?.showBusy('切换中')
  let switched = false
  try {
    const answer = await switchingIdentity(
      async () => (switched = await switchCredential(credential)) && (await updateUserInfo()),
    )
    if (!switched) return undefined
    ShowSuccessToast('切换成功')
    openUniImMessage()
    return answer && answer.data
  } catch (failure) {
    const text = failureText(failure)
    if (text) ShowToast(text)
    return undefined
  } finally {
    ended?.()
  }
}

export async function switchToAgency(mechanism: Id): Promise<unknown> {
  const user = await continueWith(changeOrganize({ mechanism }).then(({ token }) => token))
  if (user && !(user.avatar && user.nickname)) bus.emit('showMechanismEdit', { data: true })
  return user
}

export const switchToPerson = (): Promise<unknown> => continueWith(changeOrganize2().then(({ token }) => token.token))

/** Makes the user act for the agency of `item`, or as a private person. If the home page is open, it receives an event
 *  and switches the identity itself. */
export async function switchIdentity(item?: Membership): Promise<void> {
  if (!openPages().some(({ route }) => route === 'pages/home/homePage/index'))
    await (item ? switchToAgency(item.uuid) : switchToPerson())
  else if (item) bus.emit('changeIdent', { id: item.uuid, item })
  else bus.emit('changeIdent2', {})
}

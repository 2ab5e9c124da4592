/** A user acts as a person or as one of the agencies he belongs to. */
import { changeOrganize, changeOrganize2 } from '@/api/organize'
import type { Id } from '@/model/answer'
import type { Membership } from '@/model/user'
import { bus } from '@/platform/bus'
import { loading } from '@/platform/dialogs'
import { openPages } from '@/platform/pages'
import { failureText } from '@/utils/answers'
import { ShowSuccessToast, ShowToast } from '@/utils/common'
import { switchCredential, updateUserInfo } from './account'
import { openUniImMessage } from '@/composables/chat/chat'

/** Continues the session with the new credential; false when the server refused. */
async function take(credential: Promise<string>): Promise<boolean> {
  loading.show({ title: '切换中', mask: true })
  try {
    return switchCredential(await credential)
  } catch (failure) {
    const text = failureText(failure)
    if (text) ShowToast(text)
    return false
  } finally {
    loading.hide()
  }
}

export async function switchToAgency(mechanism: Id): Promise<void> {
  if (!(await take(changeOrganize({ mechanism }).then(({ token }) => token)))) return
  ShowSuccessToast('切换成功')
  const answer = await updateUserInfo()
  if (!answer) return
  openUniImMessage()
  if (!answer.data.avatar || !answer.data.nickname) bus.emit('showMechanismEdit', { data: true })
}

export async function switchToPerson(): Promise<void> {
  if (!(await take(changeOrganize2().then(({ token }) => token.token)))) return
  openUniImMessage()
  await updateUserInfo()
  ShowSuccessToast('切换成功')
}

/** The home page carries a switch out. After a reload none lies below to hear of it: then it is made from here. */
export function askForIdentity(item?: Membership): void {
  if (!openPages().some(({ route }) => route === 'pages/home/homePage/index'))
    void (item ? switchToAgency(item.uuid) : switchToPerson())
  else if (item) bus.emit('changeIdent', { id: item.uuid, item })
  else bus.emit('changeIdent2', {})
}

/** Saves the user's own profile, one field at a time. */
import { updateUser, useredit } from '@/api/user'
import { actionsOf } from '@/composables/action'
import type { Profile } from '@/model/user'
import { currentPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { operator } from '@/operator'
import { imIdentityOf, storedImIdentity, storedSession } from '@/store/session'
import { ShowToast } from '@/platform/dialogs'
import { sameId } from '@/utils/sameId'
import { changeUserInfo, updateUserInfo } from './account'
import { uploadCropped } from './pictures'

/** Call this after each change of the user's name or picture, so that the next messages in the IM cloud carry the new
 *  name and picture. */
export function updateCloudProfile(): void {
  const own = storedSession()?.userinfo
  // In the IM cloud the user may be signed in with a demo account, which keeps its name.
  if (own && sameId(own.id, storedImIdentity()?.uuid)) storage.set('currentUser', imIdentityOf(own))
}

async function send(change: Partial<Profile>): Promise<void> {
  await changeUserInfo(change, () => useredit(change))
  updateCloudProfile()
}

/** Since all changes have the same `of`, only one is sent at a time, and the page ignores others meanwhile. If two were
 *  sent at once, they could arrive in the wrong order. */
const says = { of: send, busy: '提交中', done: '编辑成功' }
export const editUser = async (change: Partial<Profile>, page = currentPage()): Promise<boolean> =>
  (await actionsOf(page)(() => send(change), says)) === true

export async function saveNickname(typed: string): Promise<boolean> {
  const nickname = typed.replaceAll('\n', ' ').trim()
  const objection = [...operator.nicknameBlocklist].some((banned) => nickname.includes(banned))
    ? '内容包含敏感词，请重新输入'
    : !nickname && '昵称不能为空'
  if (objection) ShowToast(objection)
  return !objection && editUser({ nickname })
}

export async function saveInterests(names: string[]): Promise<boolean> {
  if (names.length < 5) {
    ShowToast('需要选择5个兴趣以上')
    return false
  }
  const interest = names.join('、')
  const save = () => changeUserInfo({ interest }, () => updateUser({ interest }))
  if (!(await actionsOf(currentPage())(save, { ...says, failed: '编辑失败' }))) return false
  void updateUserInfo()
  return true
}

export async function changeAvatar(): Promise<void> {
  const page = currentPage()
  const avatar = await uploadCropped('avatar', { width: 100, height: 100 })
  if (avatar) await editUser({ avatar }, page)
}

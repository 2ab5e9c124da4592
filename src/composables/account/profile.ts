/** Saving the own profile, one field at a time. */
import { updateUser, useredit } from '@/api/user'
import { accepted } from '@/composables/action'
import type { Profile } from '@/model/user'
import { currentPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { operator } from '@/settings'
import { storedSession } from '@/store/session'
import { ShowToast } from '@/utils/common'
import { keepUserInfo, updateUserInfo } from './account'
import { uploadCropped } from './pictures'

async function send(change: Partial<Profile>): Promise<void> {
  const before = storedSession()
  const { say } = currentPage()!
  await useredit(change)
  say('编辑成功')
  keepUserInfo(change, before)
  const chatIdentity = storage.get<object>('currentUser')
  if (!chatIdentity) return
  const { avatar, nickname: name } = { ...before?.userinfo, ...change }
  storage.set('currentUser', { ...chatIdentity, avatar, name })
}

export const editUser = (change: Partial<Profile>): Promise<boolean> => accepted(() => send(change))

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
  const { say } = currentPage()!
  const saved = await accepted(() => updateUser({ interest }))
  if (!saved) ShowToast('编辑失败')
  else {
    say('编辑成功')
    keepUserInfo({ interest })
    void updateUserInfo()
  }
  return saved
}

export async function changeAvatar(): Promise<void> {
  const avatar = await uploadCropped({ width: 100, height: 100 })
  if (avatar) await editUser({ avatar })
}

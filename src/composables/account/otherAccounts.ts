/** Links the user's accounts at other services, such as WeChat, and unlinks them. For logins with
 *  these accounts see `socialLogins.ts`. */
import { alipayLogin as alipayRequest } from '@/api/login'
import { otherInfoBind, unbindOtherparty } from '@/api/user'
import type { AccountKind, OtherAccount } from '@/model/user'
import { currentPage } from '@/platform/pages'
import { alipayLogin, appleLogin, qqLogin, wechatLogin } from '@/platform/logins'
import { failureText } from '@/utils/answers'
import { ShowToast } from '@/platform/dialogs'
import { actionsOf } from '../action'
import { changeUserInfo, updateUserInfo } from './account'

const nothing = () => undefined

/** For each service: logs the user in there, and returns the proof that the account belongs to the user. */
const signIns: Record<AccountKind, () => Promise<Omit<OtherAccount, 'type'> | undefined>> = {
  wechat: () => wechatLogin().then(({ code }) => ({ code }), nothing),
  qq: () =>
    qqLogin().then(({ openId, avatarUrl, ...profile }) => ({ ...profile, openid: openId, avatar: avatarUrl }), nothing),
  async alipay() {
    const { inUse } = currentPage()!
    const { data: authInfo } = await alipayRequest()
    if (!inUse()) return undefined
    const code = (await alipayLogin({ authInfo, scheme: 'quorvia' }).catch(nothing))?.data?.authCode
    return code ? { code } : undefined
  },
  async apple() {
    const { openId, identityToken, email, fullName } = await appleLogin()
    return {
      openid: openId,
      identityToken,
      email,
      fullName: `${fullName?.familyName ?? ''}${fullName?.givenName ?? ''}`,
    }
  },
}

async function link(type: AccountKind): Promise<boolean> {
  const { say } = currentPage()!
  const proof = await signIns[type]()
  if (!proof) return false
  await changeUserInfo({ [type]: 1 }, () => otherInfoBind({ type, ...proof }))
  say('绑定成功', 'success')
  void updateUserInfo()
  return true
}
export const linkAccount = (type: AccountKind) => actionsOf(currentPage())(() => link(type), { of: link })

export async function unlinkAccount(type: AccountKind): Promise<void> {
  const { say, showBusy } = currentPage()!
  try {
    await changeUserInfo({ [type]: '' }, () => unbindOtherparty({ type })).finally(showBusy('加载中'))
    say('解绑成功')
    void updateUserInfo()
  } catch (failure) {
    ShowToast(`解绑失败:${failureText(failure)}`)
  }
}

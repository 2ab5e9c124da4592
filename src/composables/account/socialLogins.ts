import type { Ref } from 'vue'
import { alipayLogin as alipayRequest, thirdPartyLogin } from '@/api/login'
import type { AccountKind, PhoneMissing, OtherAccount } from '@/model/user'
import { ShowToast } from '@/platform/dialogs'
import { alipayLogin, appleLogin, qqLogin, wechatLogin } from '@/platform/logins'
import { usePage } from '@/platform/pages'
import { logInFrom } from './loggedIn'
import type { LoginDevice } from './loginDevice'

export type OtherApp = 'weixin' | 'qq' | 'alipay' | 'ios'

/** Logins with the accounts of other apps. `shown` controls the login form, which is hidden while the server checks
 *  such a login. */
export function useSocialLogins(device: () => LoginDevice, shown: Ref<boolean>) {
  const page = usePage()
  const { replace, query } = page

  async function socialLogin(
    type: AccountKind,
    proof: Omit<OtherAccount, 'type'>,
    bind: { notice: string; data(answer: PhoneMissing): object },
    failed: (failure: unknown) => string | undefined,
  ) {
    shown.value = false
    try {
      const answer = await thirdPartyLogin({ type, ...proof, ...device() })
      if (answer.token) {
        shown.value = !(await logInFrom(page, answer))
        return
      }
      ShowToast(bind.notice)
      const { asked, records } = query
      await replace({ name: 'bingPhone', params: { data: { ...bind.data(answer), type }, asked, records } })
    } catch (failure) {
      const text = failed(failure)
      if (text) ShowToast(text)
      shown.value = true
    }
  }

  const openidOf = ({ data }: PhoneMissing) => ({ openid: data?.openid })
  const stalled = () => '服务器发生卡顿请稍后再试！'

  async function wxLogin() {
    const { code } = await wechatLogin()
    await socialLogin('wechat', { code }, { notice: '去绑定手机号码', data: openidOf }, stalled)
  }

  async function qqLogo() {
    const userInfo = await qqLogin()
    const { openId, access_token, avatarUrl, nickname, gender, gender_type, province, city, year } = userInfo
    await socialLogin(
      'qq',
      { openid: openId, access_token, nickname, gender, gender_type, province, city, year, avatar: avatarUrl },
      { notice: '请关联手机号', data: ({ qq_user_id }) => ({ userInfo, qq_user_id }) },
      stalled,
    )
  }

  async function pgLogin() {
    const { openId, identityToken, fullName } = await appleLogin()
    await socialLogin(
      'apple',
      { openid: openId, identityToken, fullName: `${fullName?.familyName ?? ''}${fullName?.givenName ?? ''}` },
      { notice: '去绑定手机号码', data: () => ({ openid: openId }) },
      () => '网络错误，请稍后再试',
    )
  }

  async function zfbLogin() {
    const { data: authInfo } = await alipayRequest()
    if (!page.inUse()) return
    const { data } = await alipayLogin({ authInfo, scheme: 'quorvia' })
    await bingZfbPhone(data.authCode)
  }

  const bingZfbPhone = (code: string) =>
    socialLogin('alipay', { code }, { notice: '你还没有绑定手机号码', data: openidOf }, (failure) => {
      const { data } = (failure ?? {}) as { data?: { msg?: string } }
      return data?.msg
    })

  const logins: Record<OtherApp, () => Promise<void>> = { weixin: wxLogin, qq: qqLogo, alipay: zfbLogin, ios: pgLogin }

  return { logins, bingZfbPhone }
}

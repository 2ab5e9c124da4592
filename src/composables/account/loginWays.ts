/** The ways to log in: the carrier's one tap, number and code, and the accounts of other apps. */
import { ref } from 'vue'
import IconBack from '~icons/tabler/chevron-left'
import IconClose from '~icons/tabler/x'
import { alipayLogin as alipayRequest, onePhoneLogin, phoneLogin, thirdPartyLogin } from '@/api/login'
import { unauthorizeds } from '@/api/user'
import { someoneTypedOnResting } from '../keptInput'
import { openUniImMessage } from '../chat/chat'
import type { AccountKind, BindPhone, LoginAnswer, OtherAccount, PhoneId } from '@/model/user'
import { bus, useBus } from '@/platform/bus'
import { alipayLogin, appleLogin, loginProviders, oneTapLogin, preLogin, qqLogin, wechatLogin } from '@/platform/logins'
import { cloud } from '@/platform/cloud'
import { isPageAddress, onLoad, openPages, pageTraces, usePage, type PageInstance } from '@/platform/pages'
import { clearAbove } from '@/platform/present'
import { push } from '@/platform/push'
import { storage } from '@/platform/storage'
import { lastTyped, someoneTypedBelow } from '@/platform/typed'
import { settings } from '@/settings'
import { useStore } from '@/store'
import { startSession } from '@/store/handover'
import { storedSession } from '@/store/session'
import { modal, ShowToast } from '@/platform/dialogs'

const HOME = '/pages/home/homePage/index'

export type OtherApp = 'weixin' | 'qq' | 'alipay' | 'ios'

/** Takes a login that was asked for on this page. Who has left it, and logged in otherwise since, stays who he is. */
export function logInFrom(page: PageInstance, answer: LoginAnswer): void {
  if (!openPages().includes(page) && storedSession()) return
  startSession(answer)
  openUniImMessage()
  ShowToast('登录成功')
}

export function useLoginWays() {
  const store = useStore()
  const page = usePage()
  const { back, replace } = page
  const ios = store.systemLog.platform === 'ios'

  const dispaly = ref(false)
  const phoneID = ref<PhoneId>({ clientid: '', deviceId: '', device: '', device_model: '' })

  const device = () => ({
    clientid: phoneID.value.clientid,
    deviceId: phoneID.value.deviceId,
    deviceModel: phoneID.value.device_model,
    deviceBrand: phoneID.value.device,
  })

  async function saveId() {
    const clientid = await push.clientId()
    const { deviceId, deviceBrand, deviceModel } = store.systemLog
    phoneID.value = { clientid, deviceId, device: deviceBrand, device_model: deviceModel }
    storage.set('phoneId', phoneID.value)
    if (storedSession()) unauthorizeds(phoneID.value).catch(() => {})
  }

  /** To the home page from within the app; who has come by a link gets the page that it names, as it is for them. */
  function leadOn() {
    const { asked } = page.query
    if (typeof asked === 'string' && isPageAddress(asked)) return replace(asked)
    if (someoneTypedOnResting()) return back()
    const pages = pageTraces()
    const below = pages.at(-2)?.address
    const byLink = !pages[0]!.address.startsWith(HOME) || pages.some(({ linked }) => linked)
    return below && isPageAddress(below) && byLink ? replace(below, {}, 2) : replace(HOME)
  }

  // Also by a login that was begun on an earlier visit here. Who left and did not come back stays where he is.
  useBus('sessionChange', () => {
    if (!storedSession()) return
    // Another tab may have logged in while the carrier's screen lay over this page.
    clearAbove()
    // A form that was being filled in when the login became necessary is gone back to.
    const left = someoneTypedBelow() ? back() : leadOn()
    void left.then(() => bus.emit('infoFormShow', { data: true }))
  })
  const userInfoUpdate = (answer: LoginAnswer) => logInFrom(page, answer)

  const messageOf = (failure: unknown) => (failure as { message?: string } | undefined)?.message

  // ---------- the carrier's one-tap login ----------

  async function loginUser() {
    const providers = await loginProviders().catch(() => [] as string[])
    dispaly.value = true
    if (!providers.includes('oneTap')) return
    try {
      await preLogin()
      // Whoever has begun to fill in the form goes on with it.
      if (page.inUse() && !lastTyped(page)) await oneTap().finally(page.showBusy('登录中'))
    } catch {
      // The form stays: closing the one-tap screen is a choice, not a failure.
    }
  }

  async function oneTap() {
    const proof = await oneTapLogin({
      logo: '/static/quorvi/logo.svg',
      closeIcon: ios ? IconBack : IconClose,
      button: '本机号码一键登录',
      terms: [
        { text: '《Quorvi用户协议》', url: `${settings.webHost}/protocol/user.html` },
        { text: '《Quorvi隐私政策》', url: `${settings.webHost}/protocol/private.html` },
      ],
    })
    const { result } = await cloud.call<{ phoneNumber: string; proof?: string }>('getPhoneNumber', {
      provider: 'oneTap',
      appid: settings.appid,
      ...proof,
    })
    await onePhone(result.data)
  }

  async function onePhone({ phoneNumber, proof }: { phoneNumber: string; proof?: string }) {
    try {
      userInfoUpdate(await onePhoneLogin({ phone: phoneNumber, proof, ...device() }))
    } catch {
      ShowToast('服务器发生卡顿请稍后再试！')
    }
  }

  // ---------- phone and code ----------

  async function phonelogo(form: { phone: string; code: string }) {
    try {
      userInfoUpdate(await phoneLogin({ ...form, ...device() }))
    } catch (failure) {
      const message = messageOf(failure)
      if (message) ShowToast(message)
    }
  }

  // ---------- social accounts ----------

  /** An account without a phone number goes on to the page that binds one. */
  async function socialLogin(
    type: AccountKind,
    proof: Omit<OtherAccount, 'type'>,
    bind: { notice: string; data(answer: BindPhone): object },
    failed: (failure: unknown) => string | undefined,
  ) {
    dispaly.value = false
    try {
      const answer = await thirdPartyLogin({ type, ...proof, ...device() })
      if (answer.token) return userInfoUpdate(answer)
      ShowToast(bind.notice)
      await replace({ name: 'bingPhone', params: { data: { ...bind.data(answer), type }, asked: page.query.asked } })
    } catch (failure) {
      const text = failed(failure)
      if (text) ShowToast(text)
      dispaly.value = true
    }
  }

  const openidOf = ({ data }: BindPhone) => ({ openid: data?.openid })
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

  /** The other app may return by a link. Anybody can send one like it, with a code for an account of their own. */
  async function arrive(code: unknown) {
    const isCode = typeof code === 'string' && code !== ''
    const question = '链接中带有一个支付宝账号的登录凭证，是否登录该账号？'
    if (isCode && (await modal({ title: '提示', content: question })).confirm) return bingZfbPhone(code)
    return loginUser()
  }

  onLoad(({ code }) => {
    void saveId().catch(() => {})
    const session = storedSession()
    if (session && !code) {
      // Another tab has logged in while this one was about to.
      ShowToast(`已登录账号“${session.userinfo.nickname}”`)
      return void leadOn()
    }
    void arrive(code)
  })

  return { dispaly, ios, phonelogo, logins }
}

/** The ways to log in: one tap through the carrier, a phone number with an SMS code, and accounts of other apps. */
import { ref } from 'vue'
import IconBack from '~icons/tabler/chevron-left'
import IconClose from '~icons/tabler/x'
import { onePhoneLogin, phoneLogin } from '@/api/login'
import { cloud } from '@/platform/cloud'
import { modal, ShowToast } from '@/platform/dialogs'
import { loginProviders, oneTapLogin, preLogin } from '@/platform/logins'
import { onLoad, usePage } from '@/platform/pages'
import { lastTyped } from '@/platform/typed'
import { settings } from '@/settings'
import { useStore } from '@/store'
import { storedSession } from '@/store/session'
import { logInFrom, useOpenAfterLogin } from './loggedIn'
import { useLoginDevice } from './loginDevice'
import { useSocialLogins } from './socialLogins'

async function askCarrier(ios: boolean) {
  const agreed = await oneTapLogin({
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
    ...agreed,
  })
  return result.data
}

export function useLoginWays() {
  const page = usePage()
  const ios = useStore().systemLog.platform === 'ios'
  const dispaly = ref(false)
  const { device, identify } = useLoginDevice()
  const leadOn = useOpenAfterLogin()
  const { logins, bingZfbPhone } = useSocialLogins(device, dispaly)

  async function oneTap() {
    const { phoneNumber, proof } = await askCarrier(ios)
    try {
      await logInFrom(page, await onePhoneLogin({ phone: phoneNumber, proof, ...device() }))
    } catch {
      ShowToast('服务器发生卡顿请稍后再试！')
    }
  }

  async function loginUser() {
    const providers = await loginProviders().catch(() => [] as string[])
    dispaly.value = true
    if (!providers.includes('oneTap')) return
    try {
      await preLogin()
      // The carrier's screen doesn't cover a form that is being filled in.
      if (page.inUse() && !lastTyped(page)) await oneTap().finally(page.showBusy('登录中'))
    } catch {
      // No message is needed: the form below the one-tap screen is ready.
    }
  }

  async function phonelogo(form: { phone: string; code: string }) {
    try {
      await logInFrom(page, await phoneLogin({ ...form, ...device() }))
      return true
    } catch (failure) {
      const { message } = (failure ?? {}) as { message?: string }
      if (message) ShowToast(message)
      return message
    }
  }

  /** The page's address may contain a login code from Alipay. The user must confirm this login: the link may come
   *  from a stranger, and the code may belong to the stranger's account. */
  async function arrive(code: unknown) {
    const isCode = typeof code === 'string' && code !== ''
    const question = '即将使用链接中的支付宝账号登录。如果这不是你的账号，请取消。'
    if (isCode && (await modal({ title: '提示', content: question })).confirm) return bingZfbPhone(code)
    return loginUser()
  }

  onLoad(({ code }) => {
    void identify().catch(() => {})
    const session = storedSession()
    if (session && !code) {
      // The user is logged in already, for example by a login in another tab.
      ShowToast(`已登录账号“${session.userinfo.nickname}”`)
      return void leadOn()
    }
    void arrive(code)
  })

  return { dispaly, ios, phonelogo, logins }
}

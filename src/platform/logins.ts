/** Logins by the carrier and by social accounts, simulated by the local back end. */
import type { Component } from 'vue'
import { cancelled } from './failure'
import { callService } from './local'
import { currentPage } from './pages'
import { present, presetAnswer } from './present'

export interface OneTapResult {
  access_token: string
  openid: string
}

export interface QQUser {
  openId: string
  access_token: string
  nickname: string
  gender: string
  gender_type: number
  province: string
  city: string
  year: string
  avatarUrl: string
}

export interface AppleUser {
  openId: string
  identityToken: string
  email?: string
  fullName?: { familyName?: string; givenName?: string }
}

export interface OneTapOptions {
  logo: string
  closeIcon: Component
  button: string
  terms: { text: string; url: string }[]
}

type Provider = 'oneTap' | 'wechat' | 'qq' | 'apple' | 'alipay'

export const loginProviders = async (): Promise<Provider[]> =>
  (presetAnswer('loginProviders') as Provider[] | undefined) ?? callService<Provider[]>('login/providers')

/** The phone's own number, masked. */
let number = ''
export const preLogin = async (): Promise<void> =>
  void ({ number } = await callService<{ number: string }>('login/oneTap/number'))

export const oneTapLogin = async (screen: OneTapOptions): Promise<OneTapResult> => {
  await present(() => import('./OneTapScreen.vue'), { screen, number })
  return callService('login/oneTap', {})
}

/** A list of test accounts stands in for the other app's own screen. */
async function accountLogin<A>(kind: Provider): Promise<A> {
  const page = currentPage()
  const accounts = await callService<{ id: string; name: string }[]>(`accounts?kind=${kind}`)
  // If the user has left the page by now, the list of accounts must not cover another page.
  if (page !== currentPage()) throw cancelled('login')
  const id = presetAnswer(kind) ?? (await present(() => import('./AccountSheet.vue'), { kind, accounts }))
  return callService(`login/${kind}`, { id })
}

export const wechatLogin = () => accountLogin<{ code: string }>('wechat')
export const qqLogin = () => accountLogin<QQUser>('qq')
export const appleLogin = () => accountLogin<AppleUser>('apple')
export const alipayLogin = (_request: { authInfo: string; scheme: string }) =>
  accountLogin<{ data: { authCode: string } }>('alipay')

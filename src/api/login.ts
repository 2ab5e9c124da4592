import type { Answer, Done } from '@/model/answer'
import type { AccountKind, PhoneMissing, Device, LoginAnswer, OtherAccount } from '@/model/user'
import type { Ids, SmsArg } from './arguments'
import { create, get, post } from './endpoint'

type BindPhoneArg = { type: AccountKind; phone: string; code: string; openid: string }
type AppleArg = { userId: string; identityToken: string; email?: string; fullName?: string }

export const sendSms = post.body<SmsArg, Done>('/{type}/sms/send')
// An SMS code works once: a retry must get the first answer.
export const phoneLogin = create.body<Device & { phone: string; code: string }, LoginAnswer>('/user/login')
// `proof` comes from the carrier, and replaces the SMS code.
export const onePhoneLogin = post.body<Device & { phone: string; proof?: string }, LoginAnswer>('/user/login')
export const thirdPartyLogin = post.body<Device & OtherAccount, LoginAnswer | PhoneMissing>(
  '/user/auth/{type}/socialite',
)
export const thirdPartyLoginBindPhone = create.body<Device & BindPhoneArg, LoginAnswer>(
  '/user/auth/{type}/bind/phone?phone={phone}&code={code}',
)
// The signed text that the Alipay login asks for.
export const alipayLogin = post.path<void, Answer<string>>('/user/auth/alipay')

// Part of the interface, called by no page
export const wechat = get.path<{ wxcode: string }>('/user/wechat/code?code={wxcode}')
export const wechatLogin = post.body('/user/wechat/login')
export const alipay = get.path<{ auth_code: string }>('/user/alipay/callback?auth_code={auth_code}')
export const imsearch = get.path<Ids<'user_id'>>('/user/imsearch?user_id={user_id}')
export const qqlog = post.body('/user/qqlogin')
export const qqlogPhone = post.body('/user/qqphonelogin')
export const alipayPhoneLogin = post.body('/user/alipayphonelogin')
export const jwtAppleLogin = get.path<AppleArg>(
  '/user/jwtapplelogin?userId={userId}&identityToken={identityToken}&email={email}&fullName={fullName}',
)
export const applePhoneLogin = post.body('/user/applephonelogin')

import * as login from '../../../src/api/login'
import { checkPhone } from '../../../src/utils/common'
import { answer, refuse, type Ask } from '../../answers'
import { checkCode, sendCode } from '../../codes'
import { createUser, type User } from '../../data/people'
import { accountKind, bindAccount, userOfAccount } from '../../socialAccounts'
import { oneOf } from '../../fields'
import { ownRecord } from '../../identity'
import { done, ok } from '../../lists'
import { bindPhone, issueCredential, startSession, userByPhone } from '../../sessions'
import { redeemTicket } from '../../tickets'
import { demandOperator } from '../agency/access'

function loggedIn(ask: Ask, user: User) {
  const session = startSession(user)
  const token = { ...issueCredential(session), username: user.nickname, _id: user.id }
  bindPhone(session, ask.text('clientid'))
  return { message: 'success', data: ownRecord(session), token }
}

const knownOrNewUser = (phone: string) => userByPhone(phone) ?? createUser(phone)

const purpose = oneOf('PHONE_LOGIN', 'MECHANISM_REGISTER', 'MECHANISM_LOGOFF', 'FORGET_PASSWORD')

answer(login.sendSms, (ask) => {
  const [phone, type] = [ask.text('phone'), purpose(ask.text('type'))]
  if (!checkPhone(phone)) refuse(400, '手机号码不正确')
  if (type === 'MECHANISM_LOGOFF') demandOperator(ask.user(), phone)
  sendCode(ask, phone, type)
  return done
})

/** Logs in with a phone number and its code, or with the carrier's proof that the number belongs to this phone. */
answer([login.phoneLogin, login.onePhoneLogin], (ask: Ask) => {
  const phone = ask.text('phone')
  if (!checkPhone(phone)) refuse(400, '手机号码不正确')
  if (ask.arg.code !== undefined) checkCode(ask, phone, 'PHONE_LOGIN', ask.text('code'))
  else if (redeemTicket('phone', ask.text('proof')) !== phone) refuse(400, '登录凭证与号码不符')
  return loggedIn(ask, knownOrNewUser(phone))
})

/** The user's account at another service, which has just confirmed it. */
export function provedAccount(ask: Ask): string {
  const proofs = { wechat: 'code', alipay: 'code', qq: 'access_token', apple: 'identityToken' }
  const type = accountKind(ask.text('type'))
  return redeemTicket(type, ask.text(proofs[type]))
}

answer(login.thirdPartyLogin, (ask) => {
  const type = accountKind(ask.text('type'))
  const openid = provedAccount(ask)
  const user = userOfAccount(type, openid)
  if (user) return loggedIn(ask, user)
  bindAccount.offer(type, openid, ask.text('clientid'))
  return { message: '请绑定手机号' as const, data: { openid }, qq_user_id: openid }
})

answer(login.thirdPartyLoginBindPhone, (ask) => {
  const [type, phone, code] = [accountKind(ask.text('type')), ask.text('phone'), ask.text('code')]
  if (ask.query.phone !== phone || ask.query.code !== code) refuse(400, '请求参数不一致')
  checkCode(ask, phone, 'PHONE_LOGIN', code)
  const user = knownOrNewUser(phone)
  bindAccount.take(type, ask.text('openid'), user, ask.text('clientid'))
  return loggedIn(ask, user)
})

answer(login.alipayLogin, () => ok('apiname=com.alipay.account.auth&app_name=mc'))

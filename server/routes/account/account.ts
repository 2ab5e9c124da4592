/** Phone number, certification, accounts of other services, and the end of an account. */
import * as user from '../../../src/api/user'
import { accountKind, accountKinds, bindAccount, userOfAccount } from '../../socialAccounts'
import { answer, answerAt, refuse, type Ask } from '../../answers'
import { checkCode, sendCode } from '../../codes'
import { membershipsOf } from '../../data/agencyViews'
import { endAccount } from '../../data/accountEndings'
import { bankCards, purseOf } from '../../data/wallets'
import { changePhone } from '../../data/phoneChange'
import { people, userOf, type User } from '../../data/people'
import { stamp } from '../../data/seed'
import { leastPayout } from '../../../src/tables/money'
import { checkPhone } from '../../../src/utils/common'
import { fenOf } from '../../../src/utils/money'
import { isDeletionDue } from '../../../src/utils/deletion'
import { isIdentityNumber } from '../../../src/utils/identityNumber'
import { plainNumber } from '../../../src/utils/written'
import { ownRecord } from '../../identity'
import { done, ok } from '../../lists'
import { findByPhone } from '../../phoneLookups'
import { Refusal } from '../../refusal'
import { endSessions, isProved, issueCredential, prove, tokenOf, userByPhone } from '../../sessions'
import { issueTicket, readTicket } from '../../tickets'
import { removeIdentityPhotos } from '../../uploads'
import { provedAccount } from './login'

// Change of the phone number

answer(user.sendOldPhoneMsg, (ask) => {
  const { phone } = ask.user()
  if (ask.text('sendPhone') !== phone) refuse(422, '手机号码与当前绑定的号码不一致')
  sendCode(ask, phone, 'OLD_PHONE', 4)
  return done
})
answer(user.checkOldPhone, (ask) => {
  checkCode(ask, ask.user().phone, 'OLD_PHONE', ask.text('test_code'))
  prove(ask.session!, 'old phone')
  return done
})
answer(user.sendNewPhoneMsg, (ask) => {
  const me = ask.user()
  const phone = ask.text('sendPhone')
  if (!checkPhone(phone)) refuse(422, '手机号码不正确')
  if (phone === me.phone) refuse(422, '你的账号已绑定该手机号码')
  if (findByPhone(me, phone)) refuse(422, '该手机号码已绑定其他账号')
  sendCode(ask, phone, 'NEW_PHONE', 4)
  return done
})
answer(user.updatePhone, (ask) => {
  const me = ask.user()
  const phone = ask.text('sendPhone')
  if (!isProved(ask.session, 'old phone')) refuse(403, '请先验证原手机号码')
  checkCode(ask, phone, 'NEW_PHONE', ask.text('test_code'))
  if (userByPhone(phone)) refuse(422, '该手机号码已绑定其他账号')
  changePhone(me, phone)
  ask.session!.proofs.delete('old phone')
  return {
    ...done,
    token: issueCredential(ask.session!, tokenOf(ask.authorization)).token,
    userinfo: ownRecord(ask.session!),
  }
})

// Real-name certification

const VERIFIED = '你已完成实名认证'
const unverified = (me: User) => (me.certified ? refuse(422, VERIFIED) : me)

const identity = (ask: Ask) => {
  const [card_name, number] = [ask.text('card_name').trim(), plainNumber(ask.text('card_number'))]
  if (!card_name || !isIdentityNumber(number)) refuse(422, '请填写正确的姓名和身份证号码')
  const card_number = `${number.slice(0, 4)}**********${number.slice(-4)}`
  return { certified: { type: '身份证', card_name }, card_name, card_number }
}
answer(user.realattestation, (ask) => {
  const me = unverified(ask.user())
  const card = identity(ask)
  if (!ask.text('card_front') || !ask.text('card_back')) refuse(422, '请上传身份证正反面照片')
  Object.assign(me, card)
  return done
})
/** The web page that checks the identity has no session: the ticket in its address says who the user is. */
answer(user.userIdentGo, (ask) => {
  const { id, certified } = ask.user()
  if (certified) return { message: VERIFIED, data: null }
  return ok({ url: `/h5/module/certify.html?ticket=${issueTicket('identity', String(id))}` })
})
const ticketHolder = (ask: Ask): User => userOf(readTicket('identity', ask.text('ticket')))!
/** The certification page shows whose account it certifies. Otherwise a stranger could send users the link for the
 *  stranger's own account, and they would certify that account with their identity. */
answerAt('GET', '/user/certified/hosted', (ask) => {
  const { nickname, phone } = ticketHolder(ask)
  return ok({ nickname, phone: phone.replace(/^(\d{3})\d{4}/, '$1****') })
})
answerAt('POST', '/user/certified/hosted', (ask) => {
  const card = identity(ask)
  const holder = ticketHolder(ask)
  // Idempotent: a retry after a lost answer sends the same identity, and isn't refused.
  const isRepeat = holder.card_name === card.card_name && holder.card_number === card.card_number
  if (!isRepeat) Object.assign(unverified(holder), card)
  return done
})
answer(user.userIdentCheck, (ask) => ok(ask.user().certified ?? refuse(422, '未查询到实名信息')))
answer(user.unsetIdent, (ask) => {
  const me = ask.user()
  Object.assign(me, { certified: undefined, card_name: '', card_number: '' })
  // The bank card was bound under the name that is removed here.
  bankCards.delete(me.id)
  return done
})

// Accounts of other services

answer(user.otherInfoBind, (ask) => {
  const me = ask.user()
  const type = accountKind(ask.text('type'))
  const openid = provedAccount(ask)
  const owner = userOfAccount(type, openid)
  if (owner && owner !== me) refuse(422, '该账号已绑定其他用户')
  bindAccount.link(type, openid, me)
  return done
})
answer(user.unbindOtherparty, (ask) => {
  bindAccount.release(accountKind(ask.text('type')), ask.user())
  return done
})

// Deleting an account: `canCel` requests the deletion. The server deletes the account after a waiting time, or at once
// when the app sends `logoffConfirm`.

function worthOf(me: User): number {
  const { coins, income, pending, frozen } = purseOf(me)
  return coins + income + pending + frozen
}
/** The balance that each user has agreed to lose when the account is deleted. */
const waived = new WeakMap<User, number>()
answer(user.clearMoney, (ask) => {
  waived.set(ask.user(), worthOf(ask.user()))
  return done
})

function demandSettled(me: User, tolerated = 0): void {
  if (membershipsOf(me).length) refuse(422, '请先退出所在的机构', { code: 50004 })
  if (worthOf(me) - (waived.get(me) ?? 0) > tolerated) refuse(422, '账号还有余额，请先结清')
}
answer(user.canCel, (ask) => {
  const me = ask.user()
  if (ask.text('phone') !== me.phone) refuse(422, '手机号码与当前绑定的号码不一致')
  demandSettled(me)
  me.logoff_time = stamp()
  return done
})
function complete(me: User): void {
  // Income may have arrived after the user requested the deletion. It prevents the deletion only if it is large enough
  // for a withdrawal.
  demandSettled(me, fenOf(leastPayout.person) - 1)
  for (const type of accountKinds) bindAccount.release(type, me)
  endAccount(me)
  removeIdentityPhotos(me)
  endSessions(me)
}
answer(user.logoffConfirm, (ask) => {
  const me = ask.user()
  if (!me.logoff_time) refuse(422, '没有待完成的注销申请')
  complete(me)
  return done
})

/** If `complete` refuses to delete an account, for example that of an agency's member, the next run tries again. */
export function completeDeactivations(): void {
  for (const one of people)
    try {
      if (one.logoff_time && isDeletionDue(one.logoff_time, Date.now())) complete(one)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
    }
}
setInterval(completeDeactivations, 60_000).unref()

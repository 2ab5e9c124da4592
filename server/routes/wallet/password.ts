/** The pay password, and what a user may do for a while after entering it. */
import * as payment from '../../../src/api/payment'
import { answer, refuse, type Ask } from '../../answers'
import { checkCode } from '../../codes'
import { hashOf, isPayPassword } from '../../data/payPasswords'
import type { User } from '../../data/people'
import { done } from '../../lists'
import { isProved, prove } from '../../sessions'

/** On code 460 the app opens the page for choosing a first pay password. On code 461 it opens the page for entering the
 *  password. */
export function demandProof(ask: Ask, what: 'pay' | 'wallet'): User {
  const me = ask.user()
  if (!me.payPassword) refuse(460, '请先设置密码')
  if (!isProved(ask.session, what)) refuse(461, '请先输入密码')
  return me
}

const typed = (ask: Ask) => (/^\d{6}$/.test(ask.text('password')) ? ask.text('password') : refuse(422, '请输入6位数字'))

const tries = new Map<number, { left: number; until: number }>()
const check = (proofs: string[]) => (ask: Ask) => {
  const me = ask.user()
  if (!me.payPassword) refuse(460, '请先设置密码')
  const lastRun = tries.get(me.id)
  const run = lastRun && lastRun.until > Date.now() ? lastRun : { left: 5, until: Date.now() + 30 * 60_000 }
  if (!run.left) refuse(403, '密码错误次数过多，请30分钟后再试')
  // `typed` refuses an incomplete password, so that it doesn't count as a wrong one.
  if (!isPayPassword(me, typed(ask))) {
    run.left--
    tries.set(me.id, run)
    refuse(500, '支付密码错误', { code: 500121 })
  }
  tries.delete(me.id)
  for (const what of proofs) prove(ask.session!, what)
  return done
}
answer(payment.checkPayPassword, check(['pay', 'wallet']))
answer(payment.inspectPassWord, check(['pay', 'wallet', 'new password']))

function choose(ask: Ask) {
  ask.user().payPassword = hashOf(typed(ask))
  ask.session!.proofs.delete('new password')
  // The user has just typed the new password, so a payment or the wallet needn't ask for it again.
  for (const what of ['pay', 'wallet']) prove(ask.session!, what)
  return done
}
answer(payment.setPayPassword, (ask) => {
  if (ask.user().payPassword) refuse(403, '已设置过支付密码')
  return choose(ask)
})
answer(payment.updatePassword, (ask) => {
  ask.user()
  if (!isProved(ask.session, 'new password')) refuse(403, '请先验证身份')
  return choose(ask)
})
answer(payment.forgetPassword, (ask) => {
  const me = ask.user()
  if (ask.text('phone') !== me.phone) refuse(422, '该号码与账号绑定手机不一致')
  checkCode(ask, me.phone, 'FORGET_PASSWORD', ask.text('code'))
  tries.delete(me.id)
  prove(ask.session!, 'new password')
  return done
})

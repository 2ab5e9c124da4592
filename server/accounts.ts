/** Accounts at other apps, and what those apps vouch for: single-use proofs that end after a few minutes. */
import { randomBytes } from 'node:crypto'
import type { AccountKind } from '../src/model/user'
import { refuse } from './answers'
import type { User } from './data/people'
import { oneOf } from './fields'
import { userByPhone } from './sessions'

const FIVE_MINUTES = 300_000
const proofs = new Map<string, { what: string; until: number }>()

export function vouch(what: string, time = FIVE_MINUTES): string {
  const proof = randomBytes(18).toString('base64url')
  proofs.set(proof, { what, until: Date.now() + time })
  return proof
}

/** What the proof vouches for, without using it up. */
export function vouchedFor(proof: string): string {
  const known = proofs.get(proof)
  return known && known.until > Date.now() ? known.what : refuse(400, '凭证已失效，请返回重试')
}

export function redeem(proof: string): string {
  try {
    return vouchedFor(proof)
  } finally {
    proofs.delete(proof)
  }
}

export function claimPhone(phone: string, proof: string): void {
  if (redeem(proof) !== `phone ${phone}`) refuse(400, '登录凭证与号码不符')
}

export function claimAccount(type: AccountKind, proof: string): string {
  const [kind, openid = ''] = redeem(proof).split(' ')
  return kind === type ? openid : refuse(400, '登录凭证不属于该平台')
}

export const accountKinds = ['wechat', 'qq', 'apple', 'alipay'] as const satisfies AccountKind[]
/** The kind that a caller names. It is also a member of the user's record, whose others are not for binding. */
export const accountKind = oneOf(...accountKinds)

/** One account of each kind belongs to a user already, the other has no phone number yet. */
export const socialAccounts = [
  { id: 'known', name: '已绑定手机号的账号', phone: '13800000001' },
  { id: 'fresh', name: '尚未绑定手机号的账号', phone: '' },
]

const bound = new Map<string, User>()
for (const { id, phone } of socialAccounts) {
  const user = userByPhone(phone)
  for (const type of accountKinds) if (user) link(type, `${type}-${id}`, user)
}
/** Accounts without a phone number that somebody has just logged in with, and on which device. */
const offered = new Map<string, { device: string; until: number }>()

function release(type: AccountKind, user: User): void {
  for (const [key, owner] of bound) if (owner === user && key.startsWith(`${type} `)) bound.delete(key)
  user[type] = ''
}

/** It takes the place of an earlier one, which would go on logging in unseen. */
function link(type: AccountKind, openid: string, user: User): void {
  release(type, user)
  bound.set(`${type} ${openid}`, user)
  user[type] = openid
}

export const userOfAccount = (type: AccountKind, openid: string): User | undefined => bound.get(`${type} ${openid}`)

export const bindAccount = {
  link,
  offer: (type: AccountKind, openid: string, device: string) =>
    void offered.set(`${type} ${openid}`, { device, until: Date.now() + FIVE_MINUTES }),
  /** On another device the form was opened by a link: whoever sent that would log in as its reader from then on. */
  take(type: AccountKind, openid: string, user: User, device: string) {
    const key = `${type} ${openid}`
    const known = offered.get(key)
    if (!known || !device || known.device !== device || known.until < Date.now())
      refuse(400, '请重新登录该账号后再绑定')
    offered.delete(key)
    link(type, openid, user)
  },
  release,
}

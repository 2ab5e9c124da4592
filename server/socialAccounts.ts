/** The users' accounts at other apps. */
import type { AccountKind } from '../src/model/user'
import { refuse } from './answers'
import type { User } from './data/people'
import { oneOf } from './fields'
import { userByPhone } from './sessions'
import { FIVE_MINUTES } from './tickets'

export const accountKinds = ['wechat', 'qq', 'apple', 'alipay'] as const satisfies AccountKind[]
/** Accepts only `accountKinds`, since the kind becomes a field name of the user's record. */
export const accountKind = oneOf(...accountKinds)

/** The accounts that the simulated logins of other apps offer. */
export const socialAccounts = [
  { id: 'known', name: '已绑定手机号的账号', phone: '13800000001' },
  { id: 'fresh', name: '尚未绑定手机号的账号', phone: '' },
]

const bound = new Map<string, User>()
for (const { id, phone } of socialAccounts) {
  const user = userByPhone(phone)
  for (const type of accountKinds) if (user) link(type, `${type}-${id}`, user)
}
/** The accounts at other apps that have just logged in but belong to no user yet, each with the device of the login. */
const offered = new Map<string, { device: string; until: number }>()

function release(type: AccountKind, user: User): void {
  for (const [key, owner] of bound) if (owner === user && key.startsWith(`${type} `)) bound.delete(key)
  user[type] = ''
}

/** Links an account to the user, and releases the user's earlier account of the same kind. Otherwise the earlier
 *  account could still log in, without being shown to the user. */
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
  /** Links an account at another app to `user`. Only the device that has just logged in with this account may do so.
   *  Otherwise a stranger could trick a user into linking the stranger's account, and then log in as that user. */
  take(type: AccountKind, openid: string, user: User, device: string) {
    const key = `${type} ${openid}`
    const offer = offered.get(key)
    if (!offer || !device || offer.device !== device || offer.until < Date.now())
      refuse(400, '请重新登录该账号后再绑定')
    offered.delete(key)
    link(type, openid, user)
  },
  release,
}

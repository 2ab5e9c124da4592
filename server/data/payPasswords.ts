/** Pay passwords are kept as salted hashes. */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import type { User } from './people'

const hash = (password: string, salt: string) =>
  `${salt}:${scryptSync(password, salt, 32, { N: 4096 }).toString('hex')}`
export const setPayPassword = (user: User, password: string) =>
  void (user.payPassword = hash(password, randomBytes(12).toString('hex')))
export function isPayPassword(user: User, password: string): boolean {
  const kept = user.payPassword
  if (!kept) return false
  return timingSafeEqual(Buffer.from(hash(password, kept.split(':')[0]!)), Buffer.from(kept))
}

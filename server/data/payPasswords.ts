/** Pay passwords are kept as salted hashes. */
import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import type { User } from './people'

export const hashOf = (password: string, salt = randomBytes(12).toString('hex')) =>
  `${salt}:${scryptSync(password, salt, 32, { N: 4096 }).toString('hex')}`
export function isPayPassword(user: User, password: string): boolean {
  const kept = user.payPassword
  if (!kept) return false
  return timingSafeEqual(Buffer.from(hashOf(password, kept.split(':')[0]!)), Buffer.from(kept))
}

/** Finds people by their complete phone number. */
import { checkPhone } from '../src/utils/common'
import { refuse } from './answers'
import type { User } from './data/people'
import { userByPhone } from './sessions'

/** How many phone numbers a user may look up in a day. Agents need fewer, but a script that tries out numbers would
 *  need thousands. */
const MOST_A_DAY = 200
const asked = new Map<number, Set<string>>()
setInterval(() => asked.clear(), 86_400_000).unref()

export function findByPhone(me: User, phone: string): User | undefined {
  if (!checkPhone(phone)) return undefined
  const numbers = asked.get(me.id) ?? new Set()
  asked.set(me.id, numbers)
  if (numbers.size >= MOST_A_DAY && !numbers.has(phone)) refuse(429, '今日查找的手机号过多，请明天再试')
  numbers.add(phone)
  return userByPhone(phone)
}

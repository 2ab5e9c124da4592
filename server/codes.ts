/** One-time SMS codes. */
import { randomInt } from 'node:crypto'
import { refuse, type Ask } from './answers'

interface Sent {
  code: string
  until: number
  /** The `caller` of each wrong attempt. */
  wrong: string[]
}

const sent = new Map<string, Sent>()

/** How long a code is valid, in ms. */
const VALID_FOR = 300_000

const HOUR = 3600_000
const times = new Map<string, number[]>()
const lately = (what: string) => (times.get(what) ?? []).filter((at) => at > Date.now() - HOUR)
const count = (what: string) => void times.set(what, [...lately(what), Date.now()])

const fixed = process.env.QUORVI_SMS_CODE

type Caller = Pick<Ask, 'caller'>

/** Limits how many codes each caller can request for a phone number. With one limit for all callers, strangers could
 *  use up the codes of the number's owner. */
export function sendCode({ caller }: Caller, phone: string, purpose: string, digits = 6): void {
  const requests = `requests ${caller} ${phone}`
  if (lately(requests).length >= 5 && !fixed) refuse(400, '触发小时级流控Permits:5')
  count(requests)
  const code = (fixed ?? String(randomInt(1_000_000)).padStart(6, '0')).slice(0, digits)
  sent.set(`${purpose} ${phone}`, { code, until: Date.now() + VALID_FOR, wrong: [] })
  if (!fixed) console.log(`  短信验证码  ${phone}  ${code}`)
}

const MOST_WRONG = { byCallerAtCode: 5, byAllAtCode: 50, byCallerInHour: 30 }

export function checkCode({ caller }: Caller, phone: string, purpose: string, code: string): void {
  const mistakes = `mistakes ${caller}`
  if (lately(mistakes).length >= MOST_WRONG.byCallerInHour) refuse(400, '验证码错误次数过多，请稍后再试')
  const key = `${purpose} ${phone}`
  const latest = sent.get(key)
  const isUsedUp = ({ wrong }: Sent) =>
    wrong.length >= MOST_WRONG.byAllAtCode || wrong.filter((one) => one === caller).length >= MOST_WRONG.byCallerAtCode
  if (!latest || latest.until < Date.now() || isUsedUp(latest)) refuse(400, '验证码已失效，请重新获取')
  if (latest.code !== code) {
    latest.wrong.push(caller)
    count(mistakes)
    refuse(400, '验证码不正确')
  }
  sent.delete(key)
}

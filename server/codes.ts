/** One-time SMS codes. In place of a phone they go to the terminal, or to a setting for automated runs. */
import { randomInt } from 'node:crypto'
import { refuse } from './answers'

interface Sent {
  code: string
  until: number
  tries: number
}

const sent = new Map<string, Sent>()
const perHour = new Map<string, number[]>()

const fixed = process.env.QUORVI_SMS_CODE

export function sendCode(phone: string, purpose: string, digits = 6): void {
  const hour = (perHour.get(phone) ?? []).filter((at) => at > Date.now() - 3600_000)
  if (hour.length >= 5 && !fixed) refuse(400, '触发小时级流控Permits:5')
  perHour.set(phone, [...hour, Date.now()])
  const code = (fixed ?? String(randomInt(1_000_000)).padStart(6, '0')).slice(0, digits)
  sent.set(`${purpose} ${phone}`, { code, until: Date.now() + 300_000, tries: 0 })
  if (!fixed) console.log(`  短信验证码  ${phone}  ${code}`)
}

/** Each code works once, for five minutes and a few tries. */
export function checkCode(phone: string, purpose: string, code: string): void {
  const key = `${purpose} ${phone}`
  const known = sent.get(key)
  if (!known || known.until < Date.now() || known.tries >= 5) refuse(400, '验证码已失效，请重新获取')
  known.tries++
  if (known.code !== code) refuse(400, '验证码不正确')
  sent.delete(key)
}

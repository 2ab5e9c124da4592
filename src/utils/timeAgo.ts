import { readTime } from './dates'

const agoUnits = [
  [86400000, '天前'],
  [3600000, '小时前'],
  [60000, '分钟前'],
] as const

export function timeAgo(text: string, now = Date.now()): string {
  const day = /^(\d{4})-(\d\d)-(\d\d)/.exec(text)
  if (!day) return text
  const passed = now - readTime(text)
  if (!(passed < 30 * 86400000)) return `${day[1]}年${day[2]}月${day[3]}日`
  const [size, unit] = agoUnits.find(([one]) => passed >= one) ?? []
  return size ? `${Math.floor(passed / size)}${unit}` : '刚刚'
}

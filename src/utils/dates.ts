/** "2024-03-01 08:30:00" as local time: Safari reads it only with a "T" between date and time. */
export const localTime = (text: string): number => new Date(text.replace(' ', 'T')).getTime()

/** The time until a deadline in its two largest units; empty once it has passed. */
export function timeLeft(deadline: string, now = Date.now()): string {
  const seconds = Math.floor((localTime(deadline) - now) / 1000)
  if (!(seconds > 0)) return ''
  const days = Math.floor(seconds / 86400)
  const hours = Math.floor(seconds / 3600) % 24
  const minutes = Math.floor(seconds / 60) % 60
  if (days) return `${days}天 ${hours}小时`
  if (hours) return `${hours}小时 ${minutes}分钟 `
  return minutes ? `${minutes}分钟 ` : `${seconds}秒 `
}

const agoUnits = [
  [86400000, '天前'],
  [3600000, '小时前'],
  [60000, '分钟前'],
] as const

/** How long ago a time was, and after a month its day. A text that is no full time stays as it is. */
export function timeAgo(text: string, now = Date.now()): string {
  const day = /^(\d{4})-(\d\d)-(\d\d)/.exec(text)
  if (!day) return text
  const passed = now - localTime(text)
  if (!(passed < 30 * 86400000)) return `${day[1]}年${day[2]}月${day[3]}日`
  const [size, unit] = agoUnits.find(([one]) => passed >= one) ?? []
  return size ? `${Math.floor(passed / size)}${unit}` : '刚刚'
}

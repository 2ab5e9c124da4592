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

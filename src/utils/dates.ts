/** Reads "2024-03-01 08:30:00", "2024-03-01" or "2024-03" as a time in China. */
export function readTime(text: string): number {
  // Safari wants a "T" between date and time.
  const [day, time = '00:00'] = text.split(/[ T]/) as [string, string?]
  return Date.parse(
    /^\d{4}-\d\d(-\d\d)?$/.test(day) && !/[Z+-]/.test(time) ? `${day.padEnd(10, '-01')}T${time}+08:00` : text,
  )
}

export function timeLeft(deadline: string, now = Date.now()): string {
  const seconds = Math.floor((readTime(deadline) - now) / 1000)
  if (!(seconds > 0)) return ''
  const days = Math.floor(seconds / 86400)
  const hours = Math.floor(seconds / 3600) % 24
  const minutes = Math.floor(seconds / 60) % 60
  if (days) return `${days}天 ${hours}小时`
  if (hours) return `${hours}小时 ${minutes}分钟 `
  return minutes ? `${minutes}分钟 ` : `${seconds}秒 `
}

import dayjs from 'dayjs'

/** A time as cards show it, such as "35分钟前", "昨天 21:16" or "2023-06-18". */
export function elapsed(time: number, now = Date.now()): string {
  const minutes = Math.floor((now - time) / 60_000)
  if (minutes < 1) return '刚刚'
  if (minutes < 60) return `${minutes}分钟前`
  if (minutes < 24 * 60) return `${Math.floor(minutes / 60)}小时前`
  const then = dayjs(time)
  if (then.isSame(dayjs(now).subtract(1, 'day'), 'day')) return `昨天 ${then.format('HH:mm')}`
  return then.format(then.isSame(dayjs(now), 'year') ? 'MM-DD HH:mm' : 'YYYY-MM-DD')
}

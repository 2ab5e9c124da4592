/** Message times the way a conversation list shows them. */
import dayjs from 'dayjs'

const formats: Record<string, string> = {
  'yyyy-mm-dd': 'YYYY-MM-DD',
  'yyyy-mm': 'YYYY-MM',
  dd: 'DD',
  'hh:MM': 'HH:mm',
  yyyy: 'YYYY',
  'mm-dd hh:MM': 'MM-DD HH:mm',
  'yyyy-mm-dd hh:MM': 'YYYY-MM-DD HH:mm',
}

export const chatTime = {
  toTimestamp(text: string): number | '' {
    const parts = /^(\d+)-(\d+)-(\d+) (\d+):(\d+):(\d+)$/.exec(text)?.slice(1).map(Number)
    if (!parts) return ''
    const [year, month, day, hour, minute, second] = parts as [number, number, number, number, number, number]
    const date = new Date(year, month - 1, day, hour, minute, second)
    return date.getMonth() === month - 1 && date.getDate() === day ? date.getTime() : ''
  },
  toFriendlyTime(time: number | string): string {
    const stamp = typeof time === 'string' ? chatTime.toTimestamp(time) : time
    return stamp ? chatTime.toChatTimeFormat(stamp) : ''
  },
  toChatTimeFormat(time: number): string {
    const [then, now] = [dayjs(time), dayjs()]
    const clock = then.format('HH:mm')
    const days = then.isSame(now, 'month') ? now.date() - then.date() : NaN
    if (days === 0) return clock
    if (days === 1) return `昨天${clock}`
    if (days === 2) return `前天${clock}`
    if (now.valueOf() - time < 604800000) return chatTime.weekendFormat(then.day()) + clock
    return then.format(then.isSame(now, 'year') ? 'MM-DD HH:mm' : 'YYYY-MM-DD HH:mm')
  },
  datetimesFormat: (time: number, key: string): string => dayjs(time).format(formats[key] ?? 'YYYY-MM-DD HH:mm:ss'),
  weekendFormat: (day: number): string | undefined =>
    ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六'][day],
}

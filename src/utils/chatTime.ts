/** How chats and lists of conversations write a time. */
import { clock } from './clock'
import { readTime } from './dates'

const seconds = 'YYYY-MM-DD HH:mm:ss'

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
    const time = readTime(text)
    // Refuses texts in another format, and dates such as 31 February, which `readTime` may take for a day in March.
    return clock(time).format(seconds) === text ? time : ''
  },
  toFriendlyTime(time: number | string): string {
    const stamp = typeof time === 'string' ? chatTime.toTimestamp(time) : time
    return stamp ? chatTime.toChatTimeFormat(stamp) : ''
  },
  toChatTimeFormat(time: number): string {
    const [then, now] = [clock(time), clock()]
    const minute = then.format('HH:mm')
    const days = then.isSame(now, 'month') ? now.date() - then.date() : NaN
    if (days === 0) return minute
    if (days === 1) return `昨天${minute}`
    if (days === 2) return `前天${minute}`
    if (now.valueOf() - time < 604800000) return chatTime.weekendFormat(then.day()) + minute
    return then.format(then.isSame(now, 'year') ? 'MM-DD HH:mm' : 'YYYY-MM-DD HH:mm')
  },
  datetimesFormat: (time: number, key: string): string => clock(time).format(formats[key] ?? seconds),
  weekendFormat: (day: number): string | undefined =>
    ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六'][day],
}

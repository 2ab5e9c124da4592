import { clock, type Moment } from './clock'

const patterns = {
  date: 'YYYY-MM-DD',
  month: 'YYYY-MM',
  datetime: 'YYYY-MM-DD HH:mm',
  slashed: 'YYYY/MM/DD',
  spelledDay: 'MM月DD日',
  dotted: 'YYYY.MM.DD',
  monthDay: 'MM.DD',
  dottedTime: 'YYYY.MM.DD HH:mm',
  dottedSeconds: 'YYYY.MM.DD HH:mm:ss',
  spelled: 'YYYY年MM月DD日',
  spelledTime: 'YYYY年MM月DD日 HH时mm分',
}

export function formatDate(date: Moment | null | undefined, style: keyof typeof patterns = 'date') {
  if (!date) return ''
  const read = clock(date)
  return read.isValid() ? read.format(patterns[style]) : String(date)
}

/** The time one year later; 29 February becomes 1 March. */
export function yearAfter(date: string): number {
  const day = clock(date)
  const next = day.add(1, 'year')
  return next.add(next.date() === day.date() ? 0 : 1, 'day').valueOf()
}

/** "05月01日 (星期三) 09:05" */
export function weekdayTime(date: string): string {
  const read = clock(date)
  return read.isValid() ? read.format(`MM月DD日 (星期${'日一二三四五六'[read.day()]}) HH:mm`) : ''
}

const units = { year: '年前', month: '个月前', day: '天前', hour: '小时前', minute: '分钟前' } as const

export function timeSince(date: string, now = Date.now()): string {
  for (const [unit, words] of Object.entries(units)) {
    const count = clock(now).diff(clock(date), unit as keyof typeof units)
    if (count > 0) return `${count}${words}`
  }
  return '刚刚'
}

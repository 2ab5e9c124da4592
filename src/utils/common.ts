import { readTime } from './dates'

export const checkPhone = (text: string): boolean => /^1[3-9]\d{9}$/.test(text)

export const filterPhoneNumber = (value: string | number): string =>
  checkPhone(String(value)) ? String(value).replace(/^(\d{3})\d{4}/, '$1****') : ''

const DAY = 86400000
const time = (date: string | number | Date): number =>
  typeof date === 'string' ? readTime(date) : new Date(date).getTime()

export const getDaysBetween = (from: string, to: string): number => (readTime(to) - readTime(from)) / DAY

export const timeDiffDay = (date: string | number | Date): number =>
  Math.max(1, Math.floor(Math.abs(Date.now() - time(date)) / DAY))

export function timediff(date: string | number | Date): string {
  const minutes = Math.floor(Math.abs(Date.now() - time(date)) / 60000)
  const [days, hours] = [Math.floor(minutes / 1440), Math.floor(minutes / 60) % 24]
  return `${days ? `${days}天` : ''}${days || hours ? `${hours}小时` : ''}${minutes % 60}分`
}

const pick = (from: string) => from[Math.floor(Math.random() * from.length)]!

export function random(prefix = 'Qvo', length = 7): string {
  let text = prefix
  for (let n = 0; n < length; n++) {
    const letter = pick('abcdefghijklmnopqrstuvwxyz')
    text += Math.random() < 0.5 ? pick('0123456789') : Math.random() < 0.5 ? letter.toUpperCase() : letter
  }
  return text
}

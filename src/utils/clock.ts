/** Apart from `dates.ts`, which the first screen loads. */
import dayjs, { type Dayjs } from 'dayjs'
import utc from 'dayjs/plugin/utc'
import { readTime } from './dates'

dayjs.extend(utc)

export type Moment = string | number | Date

/** A moment, or now, by China's clock: what the app shows, asks for and sends. */
export const clock = (moment: Moment = Date.now()): Dayjs =>
  dayjs(typeof moment === 'string' ? readTime(moment) : moment).utcOffset(8)

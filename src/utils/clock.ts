/** Dates and times in China's time zone. To read or compare times, `dates.ts` is enough, which loads no library. */
import dayjs, { type Dayjs } from 'dayjs'
import utc from 'dayjs/plugin/utc'
import { readTime } from './dates'

dayjs.extend(utc)

export type Moment = string | number | Date

export const clock = (moment: Moment = Date.now()): Dayjs =>
  dayjs(typeof moment === 'string' ? readTime(moment) : moment).utcOffset(8)

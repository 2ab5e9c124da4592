/** What somebody has paid for to be shown to more readers. */
import { DAY } from './seed'

const ends = new Map<object, number>()
export const isPromoted = (record: object) => (ends.get(record) ?? 0) > Date.now()

/** For the day in which the order promises to reach them. */
export const promote = (record: object | undefined) => void (record && ends.set(record, Date.now() + DAY))

/** Which items, circle posts, listings and projects are promoted at present. The prices are in `wares.ts`. */
import { DAY } from './seed'

const ends = new Map<object, number>()
export const isPromoted = (record: object) => (ends.get(record) ?? 0) > Date.now()

/** Promotes a record for one day. The order promises that the record reaches its readers within that time. */
export const promote = (record: object | undefined) => void (record && ends.set(record, Date.now() + DAY))

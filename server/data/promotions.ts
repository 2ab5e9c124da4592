/** The paid promotions of items, circle posts, listings and projects. The prices are in `wares.ts`. */
import { DAY } from './seed'

const ends = new Map<object, number>()
export const isPromoted = (record: object) => (ends.get(record) ?? 0) > Date.now()

/** A promotion lasts 24 hours, as the order page says. */
export const promote = (record: object | undefined) => void (record && ends.set(record, Date.now() + DAY))

/** The forms in which the app expects lists. */
import type { Ask } from './answers'

export const pageRows = <T>(rows: readonly T[], { page, limit }: Pick<Ask, 'page' | 'limit'>) =>
  rows.slice((page - 1) * limit, page * limit)

const asItIs = <T, R>(row: T) => row as unknown as R

/** The answer contains the page numbers twice, in `meta` and beside it, since the app reads them in different
 *  places. */
export function paged<T, R = T>(ask: Ask, rows: readonly T[], show: (row: T) => R = asItIs) {
  const last_page = Math.max(1, Math.ceil(rows.length / ask.limit))
  return {
    message: 'success',
    data: pageRows(rows, ask).map(show),
    meta: { current_page: ask.page, last_page, per_page: ask.limit, total: rows.length },
    current_page: ask.page,
    last_page,
  }
}

export const nestedList = <T, R = T>(ask: Ask, rows: readonly T[], show: (row: T) => R = asItIs) => ({
  message: 'success',
  data: { data: pageRows(rows, ask).map(show) },
})

export const circleList = <T, R = T>(ask: Ask, rows: readonly T[], show: (row: T) => R = asItIs) => ({
  message: 'success',
  data: {
    list: pageRows(rows, ask).map(show),
    total: rows.length,
    page: ask.page,
    pages: Math.max(1, Math.ceil(rows.length / ask.limit)),
  },
})

export const plainList = <T, R = T>(ask: Ask, rows: readonly T[], show: (row: T) => R = asItIs) => ({
  code: 200,
  message: 'success',
  list: pageRows(rows, ask).map(show),
})

export const ok = <T>(data: T) => ({ message: 'success', code: 200, data })

/** The answer to a call that only asks for something to be done. */
export const done = { message: 'success', code: 200 }

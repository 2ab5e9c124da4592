/** The forms in which the app expects lists. */
import type { Ask } from './answers'

/** The rows of the requested page. */
export const slice = <T>(rows: readonly T[], { page, limit }: Pick<Ask, 'page' | 'limit'>) =>
  rows.slice((page - 1) * limit, page * limit)

/** `data`, with the page fields both in `meta` and beside `data`. It serves resource pages, top-level pages and plain
 *  lists. */
export function paged<T, R = T>(ask: Ask, rows: readonly T[], show: (row: T) => R = (row) => row as unknown as R) {
  const last_page = Math.max(1, Math.ceil(rows.length / ask.limit))
  return {
    message: 'success',
    data: slice(rows, ask).map(show),
    meta: { current_page: ask.page, last_page, per_page: ask.limit, total: rows.length },
    current_page: ask.page,
    last_page,
  }
}

/** `data.data` */
export const nested = <T, R = T>(ask: Ask, rows: readonly T[], show: (row: T) => R = (row) => row as unknown as R) => ({
  message: 'success',
  data: { data: slice(rows, ask).map(show) },
})

/** `data.list` with `total`, `page` and `pages` */
export const circlePage = <T, R = T>(
  ask: Ask,
  rows: readonly T[],
  show: (row: T) => R = (row) => row as unknown as R,
) => ({
  message: 'success',
  data: {
    list: slice(rows, ask).map(show),
    total: rows.length,
    page: ask.page,
    pages: Math.max(1, Math.ceil(rows.length / ask.limit)),
  },
})

/** `list` beside `code` */
export const bare = <T, R = T>(ask: Ask, rows: readonly T[], show: (row: T) => R = (row) => row as unknown as R) => ({
  code: 200,
  message: 'success',
  list: slice(rows, ask).map(show),
})

export const ok = <T>(data: T) => ({ message: 'success', code: 200, data })

/** The answer to a call that only asks for something to be done. */
export const done = { message: 'success', code: 200 }

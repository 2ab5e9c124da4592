/** Ids come as number or text, depending on the endpoint. */
export type Id = string | number

/** Flags arrive as 1 and 0; what the app changes itself is true or false. */
export type Flag = boolean | 0 | 1

/** The body of an answer. `message` is "success" when the call did what was asked; some answers use `code` 200. */
export interface Answer<T = unknown> {
  message?: string
  code?: number
  /** The error text of some answers, in place of `message`. */
  msg?: string
  data: T
}

/** An answer that only says whether it worked. */
export type Done = Omit<Answer, 'data'> & { data?: unknown }

interface PageMeta {
  current_page: number
  last_page: number
  per_page: number
  total: number
}

/** The items lie in `data`, the page fields in `meta`. */
export interface ResourcePage<T> extends Answer<T[]> {
  meta: PageMeta
}

/** The items lie in `data.data`; an empty page ends the list. */
export type NestedPage<T> = Answer<{ data: T[] }>

/** The items lie in `data.list`; the list ends when `page` equals `pages`. */
export type CirclePage<T> = Answer<{ list: T[]; total: number; page: number; pages: number }>

/** The items lie in `data`, the page fields beside it. */
export interface TopPage<T> extends Answer<T[]> {
  current_page: number
  last_page: number
}

/** The items lie in `list`, often beside `code` 200. */
export type BareList<T> = Omit<Answer, 'data'> & { list: T[] }

/** Pages count from 1. */
export interface Paged {
  page?: number
  limit?: number
}

/** A list in any of its forms. */
export type ListAnswer<T> = T[] | { data: T[] } | { list: T[] } | { data: { data: T[] } } | { data: { list: T[] } }

/** Ids come as number or text, depending on the endpoint. */
export type Id = string | number

/** A flag comes as 1 and 0 or as true and false, depending on the endpoint. `isOn` reads both. */
export type Flag = boolean | 0 | 1

/** `message` is "success", or the reason of a refusal. */
export interface Answer<T = unknown> {
  message?: string
  code?: number
  /** The error text, in answers without a `message`. */
  msg?: string
  data: T
}

/** An answer whose `data` the app doesn't use. */
export type Done = Omit<Answer, 'data'> & { data?: unknown }

interface PageMeta {
  current_page: number
  last_page: number
  per_page: number
  total: number
}

export interface ResourcePage<T> extends Answer<T[]> {
  meta: PageMeta
}

/** An empty page ends the list. */
export type NestedPage<T> = Answer<{ data: T[] }>

export type CirclePage<T> = Answer<{ list: T[]; total: number; page: number; pages: number }>

export interface TopPage<T> extends Answer<T[]> {
  current_page: number
  last_page: number
}

export type BareList<T> = Omit<Answer, 'data'> & { list: T[] }

/** Pages count from 1. */
export interface Paged {
  page?: number
  limit?: number
}

export type ListAnswer<T> = T[] | { data: T[] } | { list: T[] } | { data: { data: T[] } } | { data: { list: T[] } }

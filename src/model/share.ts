import type { Flag } from './answer'

/** Which entries the main share sheet shows. */
export const shareLayout = {
  /** The three targets. */
  targets: 1,
  /** With collect, copy and report. */
  actions: 2,
  /** A circle post, with what its writer or a manager may do. */
  managedPost: 3,
  /** A circle post, with what any reader may do. */
  post: 4,
  /** The menu in a reading page's header. */
  itemMenu: 5,
  /** The three targets, from a reading page's bar. */
  itemBar: 6,
  /** The three targets, for an answer: its link names no promotion. */
  answer: 66,
} as const
export type ShareLayout = (typeof shareLayout)[keyof typeof shareLayout]

/** With the layout alone a page shares its own address, without a text. */
export interface Shared {
  label: ShareLayout
  uuid?: string
  /** The item's `news_type`, where a list shares it: the link then leads to the item's own page. */
  kind?: number
  /** Whether the reader has collected it. */
  is_flow?: Flag
  /** Both are plain text, never markup. */
  title?: string
  content?: string
  cover?: string
  promote?: string
}

/** Which entries the sheet of a circle post shows. */
export const postShareLayout = { targets: 1, actions: 2, poster: 4 } as const

/** What the sheet of a property shares. */
export const sharedProperty = { project: 1, ershoufang: 2, zulin: 3, shangban: 4 } as const

import type { Flag } from './answer'

/** The layouts of `ShareMenu`: which entries it shows. */
export const shareLayout = {
  /** `wechat`, `moments` and `qq`. */
  targets: 1,
  /** `wechat` and `moments`, collecting, copying and reporting. */
  actions: 2,
  /** A circle post, for its author and for managers. */
  managedPost: 3,
  /** A circle post, for all other readers. */
  post: 4,
  /** The menu in a reading page's header. */
  itemMenu: 5,
  /** Like `targets`, opened from `ItemBar`. */
  itemBar: 6,
  /** An answer: `wechat`, `moments` and `qq`. */
  answer: 66,
} as const
export type ShareLayout = (typeof shareLayout)[keyof typeof shareLayout]

export interface Shared {
  label: ShareLayout
  uuid?: string
  /** The item's `news_type`. If set, the link leads to the item's own page, otherwise to the current page. */
  kind?: number
  /** Whether the reader has collected the item. */
  is_flow?: Flag
  /** `title` and `content` are plain text, never markup. */
  title?: string
  content?: string
  cover?: string
  promote?: string
}

export const postShareLayout = { targets: 1, actions: 2, poster: 4 } as const

export const sharedProperty = { project: 1, ershoufang: 2, zulin: 3, shangban: 4 } as const

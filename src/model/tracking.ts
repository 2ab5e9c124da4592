/** The codes by which the app reports what readers do with news items. */

/** `action` of `actionNews`. */
export const behaviour = {
  like: 1,
  collect: 2,
  dislike: 4,
  unlike: 6,
  uncollect: 7,
  share: 11,
  comment: 12,
} as const

/** The codes of `actionHots`, which raises or lowers the heat (热度) of an item. They differ from those of
 *  `actionNews`. */
export const heat = { open: 1, comment: 2, chat: 4, follow: 7, unfollow: 10 } as const

type Values<T> = T[keyof T]
export type Behaviour = Values<typeof behaviour>
export type Heat = Values<typeof heat>

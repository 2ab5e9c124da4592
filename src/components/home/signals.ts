/** The tabs at the bottom. Those from `messages` on need a login. */
export const bottomTab = { feeds: 0, circles: 1, messages: 2, mine: 3 } as const

/** The place of each feed, from left to right. Other pages open a feed by this number, in the query `tabs`. */
export const feedPlace = { recommend: 0, videos: 1, hot: 2, depth: 3, questions: 4 } as const

/** What the home page tells all of its feeds. */
export interface FeedSignals {
  /** The feed in view, as one of `feedPlace`. */
  whetherGetType?: number
  /** False while the user switches between feeds. The feeds 推荐, 热点 and 深度 can't be pulled down then. */
  isSlide?: boolean
  /** Turns true when the user taps 首页 while a feed is open: that feed scrolls to its top and refreshes. */
  toUpReload?: boolean
}

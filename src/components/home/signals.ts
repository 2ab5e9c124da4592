/** The tabs at the bottom. A guest who taps `messages` or `mine` is asked to log in. */
export const bottomTab = { feeds: 0, circles: 1, messages: 2, mine: 3 } as const

/** The place of each feed, from left to right. In the home page's query, `tabs` is the number of the feed to open. */
export const feedPlace = { recommend: 0, videos: 1, hot: 2, depth: 3, questions: 4 } as const

/** What the home page tells all of its feeds. */
export interface FeedSignals {
  /** The feed in view, as one of `feedPlace`. */
  whetherGetType?: number
  /** False while the user switches between feeds. Meanwhile pulling doesn't refresh the feeds 推荐, 热点 and 深度. */
  isSlide?: boolean
  /** When this turns true, the feed in view scrolls to its top and refreshes: the user has tapped 首页 again. */
  toUpReload?: boolean
}

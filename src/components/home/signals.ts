export const bottomTab = { feeds: 0, circles: 1, messages: 2, mine: 3 } as const

/** The feeds from left to right. */
export const feedPlace = { recommend: 0, videos: 1, hot: 2, depth: 3, questions: 4 } as const

/** What the home page tells each of its feeds. */
export interface FeedSignals {
  /** The position of the feed in view: a feed loads when it comes into view first. */
  whetherGetType?: number
  /** False while the reader moves between feeds: a pull refreshes nothing then. */
  isSlide?: boolean
  /** Turns true when the reader taps 首页 while it is shown: the feed in view goes to its top and refreshes. */
  toUpReload?: boolean
}

/** What the home page tells each of its feeds. */
export interface FeedSignals {
  /** The position of the feed in view: a feed loads when it comes into view first. */
  whetherGetType?: number
  /** False while the reader moves between feeds: a pull refreshes nothing then. */
  isSlide?: boolean
  /** Turns true when the reader taps 首页 while it is shown: the feed in view goes to its top and refreshes. */
  toUpReload?: boolean
}

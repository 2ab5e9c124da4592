/** A kind of personal information that the app collects. */
export interface Collected {
  title: string
  content: string | Record<string, string>
  /** Opens the place where the content can be seen. */
  action?(): unknown
  purpose: string
  occasion: string
  count?: number
}

export const UNKNOWN = '未知'

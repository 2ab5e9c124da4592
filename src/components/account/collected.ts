/** A kind of personal information that the app collects. */
export interface Collected {
  title: string
  content: string | Record<string, string>
  action?(): unknown
  purpose: string
  occasion: string
  count?: number
}

export const UNKNOWN = '未知'

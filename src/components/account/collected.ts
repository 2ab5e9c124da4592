/** An entry on the pages about the personal information that the app collects. */
export interface Collected {
  title: string
  content: string | Record<string, string>
  action?(): unknown
  purpose: string
  occasion: string
  count?: number
}

export const UNKNOWN = '未知'

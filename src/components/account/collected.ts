/** One kind of personal information: what it is, why and when it is collected, and how many records there are. */
export interface Collected {
  title: string
  /** One text, or several under labels of their own. */
  content: string | Record<string, string>
  /** Opens what the content names. */
  action?(): unknown
  purpose: string
  occasion: string
  /** One, unless the content is unknown. */
  count?: number
}

export const UNKNOWN = '未知'

/** A kind of personal information: its content, why and when it is collected, and the number of records. */
export interface Collected {
  title: string
  /** One text, or several by their labels. */
  content: string | Record<string, string>
  /** Opens the place where the content can be seen. */
  action?(): unknown
  purpose: string
  occasion: string
  /** 1 by default, and 0 if the content is unknown. */
  count?: number
}

export const UNKNOWN = '未知'

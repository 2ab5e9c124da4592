/** Reports of items and of users. */
import type { NewsItem } from './news'

/** What the report form sends; `report_file` are stored keys. */
export interface Report {
  report_reason1: string
  report_reason2: string
  report_desc: string
  report_file?: string[]
  report_user: string
  report_card?: string
  report_phone: string
}

export interface ReportEntry extends Pick<Report, 'report_reason1' | 'report_reason2'> {
  id: number
  report_desc?: string
  created_at: string
  news?: NewsItem
  /** Of the user that it is about. */
  nickname?: string
  /** Of the listing or the circle post. */
  title?: string
}

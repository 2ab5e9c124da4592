import type { NewsItem } from './news'

/** A report about an item or a user. `report_file`: the keys of its pictures. */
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
  /** The name of the reported user. */
  nickname?: string
  /** The title of the reported listing or circle post. */
  title?: string
}

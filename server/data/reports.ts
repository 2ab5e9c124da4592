/** Reports about people, and about what stands in the feeds. */
import { sequence, stamp } from './seed'

interface Report {
  id: number
  by: number
  /** The id of a news item. Each report has only one of `item`, `user` and `title`, depending on what was reported. */
  item?: number
  user?: number
  /** The title of a listing or the beginning of a circle post, as the reporter saw it. */
  title?: string
  report_reason1: string
  report_reason2: string
  report_desc: string
  created_at: string
}

const nextReport = sequence(29_501)
/** Latest first. */
export const reports: Report[] = []

export const fileReport = (report: Omit<Report, 'id' | 'created_at'>, created_at = stamp()): void =>
  void reports.unshift({ ...report, id: nextReport(), created_at })

export const isReported = ({ id }: { id: number }): boolean => reports.some(({ item }) => item === id)

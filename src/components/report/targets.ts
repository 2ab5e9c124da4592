/** Sends reports about published items, posts in circles, circles and users. */
import { circleReportCreate } from '@/api/circle'
import { userReport } from '@/api/lookup'
import { homeReport } from '@/api/news'

export interface ReportForm {
  reason: string
  detail: string
  describe: string
  /** The stored keys, in the order of uploading. */
  pictures: string[]
  name: string
  card: string
  phone: string
}

type Reported = Partial<Record<'uuid' | 'circleArtId' | 'circleId' | 'userId', string>>

const plainReport = (form: ReportForm) => ({
  report_reason1: form.reason,
  report_reason2: form.detail,
  report_desc: form.describe,
  report_file: form.pictures,
  report_user: form.name,
  report_card: form.card,
  report_phone: form.phone,
})

const circleReport = (form: ReportForm) => ({
  argument_type: form.reason,
  reason_type: form.detail,
  describe: form.describe,
  enclosure: form.pictures,
  name: form.name,
  id_number: form.card,
  contact_information: form.phone,
})

export function reportTo({
  uuid,
  circleArtId,
  circleId,
  userId,
}: Reported): ((form: ReportForm) => Promise<unknown>) | undefined {
  if (uuid) return (form) => homeReport({ new: uuid, ...plainReport(form) })
  if (circleArtId) return (form) => circleReportCreate({ article_id: circleArtId, circle_id: 0, ...circleReport(form) })
  if (circleId) return (form) => circleReportCreate({ article_id: 0, circle_id: circleId, ...circleReport(form) })
  if (userId) return (form) => userReport({ by_uid: userId, ...plainReport(form) })
  return undefined
}

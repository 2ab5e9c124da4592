import { expect, test } from 'vitest'
import { sendThrough, type Call } from '@/api/endpoint'
import { reportTo } from './targets'

const form = { reason: '其他', detail: '网络暴力', describe: '', pictures: [], name: '陈一舟', card: 'X', phone: '1' }

test.each([
  [{ uuid: 'a', userId: '4' }, '/news/a/report?release=0', { new: 'a', report_reason1: '其他', report_file: [] }],
  [{ circleArtId: '2' }, '/circles/report', { article_id: '2', circle_id: 0, reason_type: '网络暴力', enclosure: [] }],
  [{ circleId: '3' }, '/circles/report', { article_id: 0, circle_id: '3', argument_type: '其他', id_number: 'X' }],
  [{ userId: '4' }, '/user/report', { by_uid: '4', report_reason2: '网络暴力', report_phone: '1' }],
])('a report about %o goes to %s', async (query, path, body) => {
  let sent: Call | undefined
  sendThrough(async (call) => (sent = call))
  await reportTo(query)!(form)
  expect(sent).toMatchObject({ path, body })
})

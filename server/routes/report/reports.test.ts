import { expect, it } from 'vitest'
import { userReport as reportUser } from '../../../src/api/lookup'
import * as news from '../../../src/api/news'
import { as } from '../../as'
import { items } from '../../data/news'
import { people } from '../../data/people'

it('keeps a report with its reasons and its subject, for the reporter only', async () => {
  const [reader, agent] = [as(1), as(2)]
  const item = items.find(({ by, news_type, title }) => by === people[2]!.id && !news_type && title)!
  const about = { report_reason1: '内容侵权', report_reason2: '抄袭剽窃', report_desc: '整篇搬运' }
  const own = async (call: typeof reader) => (await call(news.userReport, {})).body.data
  const [before, others] = [await own(reader), await own(agent)]
  await reader(news.homeReport, { new: item.uuid, ...about } as never)
  await reader(reportUser, { by_uid: people[6]!.id, ...about, report_reason2: '冒充冒用' } as never)
  const after = await own(reader)
  expect(after.slice(0, 2)).toMatchObject([
    { ...about, report_reason2: '冒充冒用', nickname: people[6]!.nickname },
    { ...about, news: { uuid: item.uuid, title: item.title } },
  ])
  expect([after.slice(2), await own(agent)]).toEqual([before, others])
  expect((await reader(news.homeReport, { new: item.uuid } as never)).status).toBe(422)
})

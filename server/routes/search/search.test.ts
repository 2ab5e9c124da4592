import { expect, it } from 'vitest'
import * as news from '../../../src/api/news'
import { homeSearch } from '../../../src/api/public'
import type { NewsItem } from '../../../src/model/news'
import { agencyStatus } from '../../../src/model/agency'
import { searchKind } from '../../../src/model/search'
import { as } from '../../as'
import { agencies, isOpen } from '../../data/agencies'
import { itemOf, items, newItem, topicCalled } from '../../data/news'
import { people } from '../../data/people'

async function search(title: string, type = 0, page = 1) {
  const { body } = await as(0)(homeSearch, { params: { title, type: `${type}`, page } } as never)
  return body as typeof body & { meta: { total: number; last_page: number } }
}

it.each([
  ['首付不够怎么办', 0, /首付不够/],
  ['学区房政策', 0, /学区/],
  ['租房押金不退', 0, /押金/],
  ['加装电梯费用', 0, /加装电梯/],
  ['二手房交易税费', 0, /二手房税费/],
  ['租房', searchKind.home, /"JYLX":"出租"/],
  ['租赁', searchKind.home, /"JYLX":"出租"/],
  ['二手', searchKind.home, /"JYLX":"出售"/],
  ['二手房', searchKind.home, /"JYLX":"出售"/],
  ['设计师们吵起来了', searchKind.micro, /设计师们/],
  ['商办', searchKind.home, /商铺|写字楼/],
  ['新房', searchKind.home, /"room_ershoufang_id":0/],
  ['湖里租房', searchKind.home, /(?=.*湖里区)(?=.*"JYLX":"出租")/],
  ['思明二手房', searchKind.home, /(?=.*思明区)(?=.*"JYLX":"出售")/],
])('finds what "%s" means', async (title, type, meant) => {
  const { data } = await search(title, type)
  expect(data).not.toEqual([])
  const [first, ...others] = data.map((one) => JSON.stringify(one))
  expect(first).toMatch(meant)
  if (type) for (const other of others) expect(other).toMatch(meant)
})

it.each(['zzzz', '苹果手机', '厦门zzzz', '13800000001'])('finds nothing for "%s"', async (title) => {
  expect(await search(title)).toMatchObject({ data: [], meta: { total: 0 } })
})

it('shows each result on one page only', async () => {
  const { meta } = await search('思明二手房')
  expect(meta.last_page).toBeGreaterThan(1)
  const pages = await Promise.all(Array.from({ length: meta.last_page }, (_, at) => search('思明二手房', 0, at + 1)))
  const rows = pages.flatMap(({ data }) => data.map((one) => JSON.stringify(one)))
  expect([rows.length, new Set(rows).size]).toEqual([meta.total, meta.total])
})

it.each([
  ['video', [1]],
  ['article', [0]],
  ['micro', [2, 5]],
  ['discussion', [3, 4]],
] as const)('finds only items of the chosen kind: %s', async (kind, types) => {
  const { data } = await search('厦门', searchKind[kind])
  const found = data as { type: number; info: NewsItem }[]
  expect(found).toHaveLength(10)
  for (const { type, info } of found) {
    expect(type).toBe(searchKind[kind])
    expect(types).toContain(info.news_type)
  }
})

it('finds files only at works that have some, and no agency that isn’t open', async () => {
  const withFiles = (await search('厦门', searchKind.file)).data as unknown as { info: { files: string[] } }[]
  expect(withFiles.map(({ info }) => info.files.length)).not.toContain(0)
  const agency = agencies.find(isOpen)!
  const isFound = async () => JSON.stringify(await search(agency.PPMC!, searchKind.agency)).includes(agency.uuid)
  expect(await isFound()).toBe(true)
  agency.status = agencyStatus.inReview
  expect(await isFound()).toBe(false)
  agency.status = agencyStatus.open
})

it('finds a user by the name, and says whether the caller follows that user', async () => {
  const find = async (caller: number, title: string) =>
    (await as(caller)(homeSearch, { params: { title, type: '8', page: 1 } })).body.data
  const [found] = await find(1, '李牧远')
  expect(found).toMatchObject({ type: searchKind.user, info: { id: people[6]!.id, nickname: '李牧远', is_follow: 1 } })
  const { fans_sum } = (found as { info: { fans_sum: number } }).info
  await as(2)(news.userAttention, { follow_id: people[6]!.id })
  expect((await find(4, '李牧远'))[0]).toMatchObject({ info: { is_follow: 0, fans_sum: fans_sum + 1 } })
})

it('lists below a topic exactly the items that have it, and counts them', async () => {
  const [topic, other] = [topicCalled('阳台种菜'), topicCalled('阳台晾衣')]
  const publish = (...topics: number[]) => {
    const item = newItem({ news_type: 2, by: people[2]!.id, body: '今天摘了小番茄', topics })
    items.unshift(item)
    return item.uuid
  }
  const own = [publish(other.id, topic.id), publish(topic.id)]
  publish(other.id)
  const { data } = (await as(0)(news.topNewsList, { params: { topic_id: topic.id, page: 1 } })).body
  expect(data.map(({ uuid }) => uuid)).toEqual(own.toReversed())
  expect((await as(0)(news.newsTopicList, { params: { title: '阳台种' } })).body.data).toMatchObject([
    { id: topic.id, title: '阳台种菜', usage_frequency: 2 },
  ])
})

it('searches the news for the typed words', async () => {
  const { data } = (await as(0)(news.searchRecommend, { search: '学区政策', page: 1 })).body
  expect(data).not.toEqual([])
  for (const { uuid } of data) expect(itemOf(uuid)!.title + itemOf(uuid)!.body).toMatch(/学区|政策/)
})

import { expect, it } from 'vitest'
import { homeSearch } from '../../../src/api/public'
import { searchKind } from '../../../src/model/search'
import { as } from '../../as'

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

import { actionSheet } from '@/platform/dialogs'
import { currentPage, type Query } from '@/platform/pages'

const choose = (title: string, items: string[]) =>
  actionSheet({ title, items }).then(
    ({ index }) => items[index],
    () => undefined,
  )

export async function startListing(more: Query = {}): Promise<void> {
  const page = currentPage()!
  const house = await choose('请选择房源类型', ['住宅', '商铺', '写字楼'])
  const sell = house && (await choose('请选择交易类型', ['出售', '出租']))
  if (sell) await page.push({ path: '/pages/house/listing/basicInformation', query: { house, sell, ...more } })
}

/** Editing a record keeps the fields that weren't edited. */
import type { Page } from '@playwright/test'
import { isPublished, items } from '../server/data/news'
import '../server/samples/newsSamples'
import { newsType } from '../src/model/news'
import { expect, test, top, type Account } from './app'
import { BOOK } from './customerBook'
import { agentsRow } from './entry'
import { answer, ask, chooseOptions, field, fill, isAt, press, said, start } from './taps'

const post = items.find(
  (one) => one.by === 1001 && one.news_type === newsType.micro && isPublished(one) && one.cover.length,
)!
const shop = agentsRow('商铺', '出租').room

const journeys: Record<
  string,
  { as: Account; form: string; record: string; edit(page: Page): Promise<unknown>; changed: string[] }
> = {
  'a post': {
    as: 'reader',
    form: `/pages/redact/article/releaseWechat?type=wechat&uuid=${post.uuid}`,
    record: `/news/${post.uuid}`,
    async edit(page) {
      await field(page, '分享').fill('改过的字')
      await chooseOptions(page, '二创')
      await press(page, '发布')
      await isAt(page, 'success')
    },
    changed: [
      'priveiw',
      'detail.contnet',
      ...['0.title', '0.value', '1.title', '1.value'].map((place) => `classification.${place}`),
      'is_original',
    ],
  },
  'a customer': {
    as: 'agent at 安居',
    form: `${BOOK}/enterClient?id=81002`,
    record: '/mechanism/client/81002',
    async edit(page) {
      await fill(page, { 工作地点: '改过的字' })
      await press(page, '保存')
      await answer(page)
      await said(page, '已保存')
    },
    changed: ['demand.0.GZDD'],
  },
  'a listing’s basics': {
    as: 'admin at 安居',
    form: `/pages/house/listing/basicInformation?id=${shop.uuid}&edit=1`,
    record: `/room/ershoufang/${shop.uuid}`,
    async edit(page) {
      await fill(page, { 标题: '改过的字' })
      await top(page).getByRole('checkbox', { name: '同意条款' }).click()
      await press(page, '提交')
      await said(page, '保存成功')
    },
    changed: ['name'],
  },
  'a listing’s details': {
    as: 'admin at 安居',
    form: `/pages/house/info/index?id=${shop.uuid}&type=1`,
    record: `/room/ershoufang/${shop.uuid}`,
    async edit(page) {
      await fill(page, { 押金: '43210' })
      await press(page, '完成')
      await answer(page)
      await said(page, '保存成功')
    },
    changed: ['business.business_rent.YJ'],
  },
}

function leavesOf(value: unknown, place = ''): [place: string, value: string][] {
  if (!value || typeof value !== 'object') return value ? [[place, String(value)]] : []
  return Object.entries(value).flatMap(([name, member]) => leavesOf(member, place ? `${place}.${name}` : name))
}

async function read(page: Page, path: string) {
  const record = await ask(page, path)
  return new Map(leavesOf(record.data ?? record))
}

for (const [what, { as, form, record, edit, changed }] of Object.entries(journeys))
  test(`editing ${what} keeps all other fields`, { tag: '@plain' }, async ({ page }) => {
    await start(page, as, form)
    await expect(page.locator('.page [data-state="loading"]')).toHaveCount(0)
    const before = await read(page, record)
    await edit(page)
    const after = await read(page, record)
    after.delete('writing')
    const places = [...new Set([...before.keys(), ...after.keys()])]
    expect(places.filter((place) => before.get(place) !== after.get(place))).toEqual(changed)
  })

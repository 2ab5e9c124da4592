import { expect, test } from 'vitest'
import { shopLink, type Shop } from './shopLink'

test.each<[Shop, string, string | undefined, string?]>([
  ['taobao', 'https://item.taobao.com/a?id=1', 'taobao://item.taobao.com/a?id=1', 'https://item.taobao.com/a?id=1'],
  ['taobao', 'item.taobao.com/a', 'taobao://item.taobao.com/a', 'https://item.taobao.com/a'],
  ['taobao', 'taobao://item.taobao.com/a', 'taobao://item.taobao.com/a'],
  [
    'jd',
    'http://item.jd.com/1.html?a=b',
    'openApp.jdMobile://virtual?params={"category":"jump","des":"getCoupon","url":"item.jd.com/1.html?a=b"}',
    'http://item.jd.com/1.html?a=b',
  ],
  ['jd', 'taobao://item.taobao.com/a', undefined],
  ['taobao', 'javascript:alert(1)', undefined],
  ['taobao', '', undefined],
])('%s opens %s as %s', (shop, link, app, web) => {
  const opened = shopLink(shop, link)
  expect([opened?.app, opened?.web]).toEqual([app, web])
})

test.each(['?a=","des":"pay', '?a=%22%7D&params=1#top'])('the record reaches the shop unchanged with %s', (query) => {
  const { app, web } = shopLink('jd', `https://item.jd.com/1.html${query}`)!
  const record = JSON.parse(new URL(app).searchParams.get('params')!)
  expect(record).toEqual({ category: 'jump', des: 'getCoupon', url: web!.replace('https://', '') })
})

/** What a caller must not learn, or get too cheaply. */
import { expect, it } from 'vitest'
import * as circle from '../src/api/circle'
import * as mine from '../src/api/mine'
import * as news from '../src/api/news'
import * as payment from '../src/api/payment'
import * as common from '../src/api/public'
import * as user from '../src/api/user'
import { as } from './as'
import { clubs, enlist, entryIn } from './data/circles'
import { wareFor } from './data/wares'
import { purseOf } from './data/wallets'
import { fenOf } from '../src/utils/money'
import { isOut, items } from './data/news'
import { showCard } from './data/newsViews'
import { isWanted } from './data/newsRights'
import { people, userOf } from './data/people'

const reader = people[0]!
const call = as(1)
const itemLike = (changes: Partial<(typeof items)[0]>) =>
  Object.assign(
    items.find(
      (item) => isOut(item) && isWanted(item, undefined) && !item.price && !item.anonymous && item.by !== reader.id,
    )!,
    changes,
  )

const order = (commodity: string | number) => call(payment.placeOrder, { commodity, pay_type: 'balance' })
async function pay({ body }: Awaited<ReturnType<typeof order>>) {
  await call(payment.inspectPassWord, { password: '123456' })
  return call(payment.userBalancePay, { order_number: body.data.system_order, callback: '' })
}

it('stores a nickname as the text that was checked', async () => {
  await as(4)(user.useredit, { nickname: 123 as never })
  expect(people[3]!.nickname).toBe('123')
})

it('keeps the text and the attachments of paid items out of cards and searches', async () => {
  const post = itemLike({
    news_type: 2,
    price: 5,
    title: '独家',
    body: '开头的话很长，结论在最后',
    files: ['secret.pdf'],
  })
  expect(JSON.stringify(showCard(post, undefined))).not.toContain('结论')
  expect(showCard(post, userOf(post.by)).priveiw).toBe(post.body)
  const found = await as(0)(common.homeSearch, { title: '独家', type: 10 } as never)
  expect(found.status).toBe(200)
  expect(JSON.stringify(found.body)).not.toContain('secret.pdf')
})

it('sells at the present price, at the order and at the payment', async () => {
  const item = itemLike({ price: 1 })
  const { id } = wareFor({ kind: 'NEWS_BUY', name: '', about: item.uuid, price: fenOf(1) })
  const early = await order(id)
  item.price = 200
  expect([(await order(id)).status, (await pay(early)).status]).toEqual([422, 422])
})

it('sells no place in a closed circle, and refunds an applicant who is removed', async () => {
  const club = clubs.find((one) => one.price && !entryIn(one.id, reader.id))!
  Object.assign(club, { price: 1, owner: people[2]!.id })
  Object.assign(club.config, { is_approve: 1, joining_method: 2, no_new_join: 0 })
  if (!entryIn(club.id, club.owner)) enlist(club, club.owner, 1)
  entryIn(club.id, club.owner)!.role = 1
  const { id } = (await call(circle.circleJoin, { circles_id: club.id, join_type: 1 })).body.data
  const early = await order(id)

  club.config.no_new_join = 1
  expect([(await order(id)).status, (await pay(early)).status]).toEqual([403, 403])

  club.config.no_new_join = 0
  const before = purseOf(reader).coins
  await pay(early)
  expect(purseOf(reader).coins).toBe(before - 100)
  await as(3)(circle.circleUserRemove, { circles_id: club.id, uid: reader.id })
  expect(purseOf(reader).coins).toBe(before)
})

it('blocks an anonymous writer without telling who it is', async () => {
  const item = itemLike({ anonymous: true })
  await call(news.userBlock, { new: item.uuid } as never)
  const [entry] = (await call(mine.blackUserList, {})).body.data
  expect(entry).toMatchObject({ nickname: '匿名用户', uid: 0 })
  expect(entry!.id).not.toBe(item.by)
  expect(isWanted(item, reader)).toBe(false)
  await call(mine.blackUserCancel, { id: entry!.id })
  expect(isWanted(item, reader)).toBe(true)
})

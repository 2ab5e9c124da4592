/** The history behind the sample wallets. Whatever a sample user owns was bought through an order. */
import { unitOf, type InvoiceTitle, type PayChannel } from '../../src/model/money'
import { incomeState, orderTypes } from '../../src/tables/money'
import { agencies, membersOf } from '../data/agencies'
import { findClub, memberships, paysFor, posts } from '../data/circles'
import { billable, issueInvoice, nextInvoiceId, titles } from '../data/invoices'
import {
  cards,
  credit,
  earnings,
  extendService,
  fenOf,
  keepPassword,
  nextEntryId,
  payouts,
  placeSale,
  purseOf,
  sales,
  wareFor,
  wares,
  type Holder,
  type OrderKind,
  type Sale,
} from '../data/money'
import { isOut, itemOf, items, purchases, rewards } from '../data/news'
import { people, type User } from '../data/people'
import { rooms } from '../data/rooms'
import { ago, DAY, latestFirst, pick } from '../data/seed'
import { brokers } from './cast'
import './newsSamples'

const [reader, agent, admin] = people as [User, User, User]
const withWallet = [reader, agent, admin]

type Past = Pick<Sale, 'ware' | 'by'> &
  Partial<Pick<Sale, 'option' | 'about' | 'agency' | 'price' | 'channel' | 'paid'>>

function order(days: number, { paid = true, ...past }: Past): Sale {
  const { ware, option, by } = past
  const price = past.price ?? option?.price ?? ware.price!
  const channel: PayChannel = withWallet.some(({ id }) => id === by) ? 'balance' : 'wechat'
  const sale = placeSale({ agency: 0, about: ware.about ?? '', total: price, price, channel, ...past })
  // Nothing is bought or promoted before it has appeared.
  const item = itemOf(past.about ?? ware.about)
  const created_at = ago(item ? Math.min(days, (0.8 * (Date.now() - item.at)) / DAY) : days)
  const system_order = `${created_at.slice(0, 10).replaceAll('-', '')}000000${sale.id}`
  Object.assign(sale, { paid, system_order, created_at, pay_time: paid ? created_at : '' })
  if (paid) credit(sale)
  return sale
}

function offered(kind: OrderKind, choice: number) {
  const ware = wares.find((one) => one.kind === kind)!
  return { ware, option: ware.options[choice]! }
}
const daysSince = (time: string) => (Date.now() - Date.parse(time)) / DAY

// Circles, articles and videos

memberships.filter(paysFor).forEach((row, at) => {
  const { club, uid, created_at, status } = row
  const { title, price, owner } = findClub(club)!
  const name = `加入圈子 ${title}`
  const ware = wareFor({ kind: 'CIRCLE_JOIN', name, price: fenOf(price), about: String(club), seller: owner })
  const sale = order(Math.max(daysSince(created_at), status === 3 ? 0 : 2.3 + (at % 40) * 1.37), { ware, by: uid })
  sale.refundable = () => row.status === 3
})

purchases.set(admin, items.findLast(({ news_type, price }) => news_type === 1 && price)!.id, true, ago(1.6))
for (const user of people)
  for (const { on, at } of purchases.of(user)) {
    const { news_type, title, uuid, by, price } = itemOf(on)!
    const kind = news_type === 1 ? 'VIDEO_BUY' : 'NEWS_BUY'
    order(daysSince(at), {
      ware: wareFor({ kind, name: title, about: uuid, seller: by, price: fenOf(price) }),
      by: user.id,
    })
  }

/** The first videos of the feed still wait for their first reward. */
const unrewarded = items.filter(({ news_type }) => news_type === 1).slice(0, 2)
const originals = items.filter(
  (item) => item.is_original === 1 && item.title && !item.price && isOut(item) && !unrewarded.includes(item),
)
withWallet.forEach((user, who) =>
  [20, 10, 50, 10, 20].forEach((amount, at) => {
    const { id, uuid, title, by } = pick(
      originals.filter((item) => item.by !== user.id),
      20 + at * 9 + who,
    )
    const ware = wareFor({ kind: 'NEWS_REWARD', name: `赞赏《${title}》`, about: uuid, seller: by })
    const { paid, pay_time } = order(4.2 + at * 6.3 + who, { ware, by: user.id, price: fenOf(amount), paid: at !== 1 })
    if (paid) rewards.set(user, id, true, pay_time)
  }),
)

// Promotions

people.slice(0, 12).forEach(({ id: by }, who) => {
  const promoted = [
    ...items
      .filter((item) => item.by === by && item.news_type < 2 && isOut(item))
      .slice(0, 2)
      .map(({ id }) => ['NEWS_PROMOTE', id] as const),
    ...rooms
      .filter(({ with_user }) => with_user === by)
      .slice(0, 1)
      .map(({ id }) => ['HOUSE_TRAFFIC_PAY', id] as const),
    ...posts
      .filter((post) => post.by === by && post.type === 1)
      .slice(0, 1)
      .map(({ id }) => ['QW_TRAFFIC_PAY', id] as const),
  ]
  promoted.forEach(([kind, id], at) =>
    order(1.4 + at * 2.6 + who * 0.3, { ...offered(kind, (at + who) % 3), by, about: String(id) }),
  )
})

// Services

for (const agency of agencies) {
  const days = 365 + daysSince(agency.expired_time!)
  const by = membersOf(agency)[0]!.uid
  extendService(order(days, { ...offered('AGENCY_AUTH', 0), by, about: agency.uuid, channel: 'alipay' }))
}
extendService(order(120, { ...offered('MECHANISM_PUBLISH', 3), by: admin.id, agency: brokers.id, channel: 'wechat' }))
const home = rooms.find(({ with_user }) => with_user === reader.id)!
extendService(order(70, { ...offered('PERSON_PUBLISH', 1), by: reader.id, about: home.uuid, channel: 'wechat' }))

// Recharges, incomes and withdrawals, until each wallet has about its sum

function recharge({ id: by }: User, coins: number) {
  for (let at = 0; purseOf({ id: by }).coins < fenOf(coins); at++) {
    const price = fenOf(pick([180, 380, 30, 80, 550, 180, 380, 80], at))
    const ware = wareFor({ kind: 'RECHARGE', name: orderTypes.RECHARGE.name, price, coins: price })
    order(3.1 + at * 13.43, { ware, by, channel: at % 3 ? 'wechat' : 'alipay', paid: at !== 3 })
  }
}

// prettier-ignore
const incomes = [[3, 199], [1, 20], [2, 12], [4, 30], [3, 299], [5, 8], [1, 50], [3, 199], [2, 9.9], [6, 300], [4, 88], [1, 100], [2, 20]] as const

function earn(by: Holder, card: string, balance: number, withdrawing: number) {
  ;[withdrawing, 1300, 1600, 1900, 2200].forEach((amount, at) => {
    const created_at = ago(3.2 + at * 31.1)
    if (amount) payouts.push({ id: nextEntryId(), by, card, price: fenOf(amount), created_at, paidOut: at > 0 })
  })
  let lacking = fenOf(balance) - purseOf({ id: 0 }, by).income
  for (let at = 0; lacking > 0 || at < 12; at++) {
    const [income_from, amount] = pick(incomes, at)
    const status = at < 5 ? incomeState.pending : at === 6 ? incomeState.frozen : incomeState.settled
    earnings.push({
      id: nextEntryId(),
      by,
      income_from,
      status,
      price: fenOf(amount),
      created_at: ago(0.4 + at * 1.13),
    })
    if (status === incomeState.settled) lacking -= fenOf(amount)
  }
}

for (const [user, coins, balance, withdrawing, card] of [
  [reader, 3200, 12_800, 800, '6222021001112345678'],
  [agent, 1400, 6300, 0, ''],
  [admin, 5200, 28_400, 2000, '6222021001112361516'],
] as const) {
  keepPassword(user, '123456')
  if (card) cards.set(user.id, card)
  recharge(user, coins)
  earn(user.id, card, balance, withdrawing)
}
earn(brokers.uuid, brokers.bank_num!, 8600, 0)
for (const rows of [sales, earnings, payouts]) latestFirst<{ created_at: string }>(rows)

// Invoices

for (const user of withWallet) {
  const receiver = { SPRXM: user.card_name!, SPRSJ: user.phone, SPRYX: `reader${user.id}@example.com` }
  const title: InvoiceTitle =
    user === reader
      ? { ...receiver, FPTTLX: '0', FPTTMC: user.card_name!, TYSHXYDM: user.card_number! }
      : { ...receiver, FPTTLX: '1', ...unitOf(brokers) }
  titles.push({ ...title, id: nextInvoiceId(), by: user.id })
  for (const count of [2, 1, 2]) {
    const oldest = billable(user).slice(-count)
    issueInvoice(
      { ...title, FPLX: 2, FPTTLX: user === reader ? 1 : 2 },
      oldest,
      ago(daysSince(oldest[0]!.pay_time) - 1.2),
    )
  }
}

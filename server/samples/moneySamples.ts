/** Sample orders, incomes, withdrawals and invoices. */
import { membershipStatus, postType } from '../../src/model/circle'
import {
  agencyBilling,
  invoiceBuyer,
  invoiceKind,
  titleOwner,
  type InvoiceTitle,
  type PayChannel,
} from '../../src/model/money'
import { newsType } from '../../src/model/news'
import { contentKind } from '../../src/model/publish'
import { incomeState, orderTypes, type OrderKind } from '../../src/tables/money'
import { agencies, membersOf } from '../data/agencies'
import { posts } from '../data/circlePosts'
import { findClub, memberships, hasTerm } from '../data/circles'
import { billableSales, issueInvoice, nextInvoiceId, invoiceTitles } from '../data/invoices'
import { wareFor, wares } from '../data/wares'
import { placeSale, sales, type Sale } from '../data/orders'
import { bankCards, credit, earnings, nextEntryId, payouts, purseOf, type Holder } from '../data/wallets'
import { extendService } from '../data/services'
import { hashOf } from '../data/payPasswords'
import { fenOf } from '../../src/utils/money'
import { isPublished, itemOf, items, purchases, rewards, type Item } from '../data/news'
import { accessWare, rewardWare } from '../data/newsWares'
import { people, type User } from '../data/people'
import { rooms } from '../data/rooms'
import { ago, chance, DAY, latestFirst, pick } from '../data/seed'
import { brokerAgency } from './cast'
import './newsSamples'
import './videoSamples'

/**
 * Builds the money history on import, and the order of its steps matters. Circle fees, purchases,
 * rewards, promotions and services all go through `order`, which places a sale, moves it into the
 * past and credits it if paid. Only then do `recharge` and `earn` fill the wallets, since they
 * measure what is still lacking. At the end the lists are sorted by date, and invoices are issued
 * for the oldest sales, which that sorting has put last.
 */
const [reader, agent, admin] = people as [User, User, User]
const withWallet = [reader, agent, admin]

type Past = Pick<Sale, 'ware' | 'by'> &
  Partial<Pick<Sale, 'option' | 'about' | 'agency' | 'price' | 'channel' | 'paid'>>

function order(days: number, { paid = true, ...past }: Past): Sale {
  const { ware, option, by } = past
  // A price given by the caller comes first, then that of the option, then that of the ware. With
  // `??`, a price of 0 would be kept.
  const price = past.price ?? option?.price ?? ware.price!
  const channel: PayChannel = withWallet.some(({ id }) => id === by) ? 'balance' : 'wechat'
  // `past` is spread last, so a caller's `channel`, `about` or `agency` replaces the default.
  // Leave out a key that isn't needed: an explicit `undefined` would replace the default too.
  const sale = placeSale({ agency: 0, about: ware.about ?? '', total: price, price, channel, ...past })
  // Nothing is bought or promoted before it was published.
  const item = itemOf(past.about ?? ware.about)
  // For an item published 5 days ago, an order meant for 10 days ago is moved to 4 days ago, at
  // 0.8 of the item's age.
  const created_at = ago(item ? Math.min(days, (0.8 * (Date.now() - item.at)) / DAY) : days)
  // Sale 17 of 2024-05-06 gets `2024050600000017`. The sale's id at the end tells orders of the
  // same day apart.
  const system_order = `${created_at.slice(0, 10).replaceAll('-', '')}000000${sale.id}`
  Object.assign(sale, { paid, system_order, created_at, pay_time: paid ? created_at : '' })
  // Comes after the dates and `paid` are set on the sale. An unpaid order stays in the list but
  // credits nobody.
  if (paid) credit(sale)
  return sale
}

/**
 * `choice` is a position in the ware's options, counted from 0, and has to exist there.
 */
function offered(kind: OrderKind, choice: number) {
  const ware = wares.find((one) => one.kind === kind)!
  return { ware, option: ware.options[choice]! }
}
const daysSince = (time: string) => (Date.now() - Date.parse(time)) / DAY

// Circles, articles and videos

memberships.filter(hasTerm).forEach((row, at) => {
  const { club, uid, created_at, status } = row
  const { title, price, owner } = findClub(club)!
  const name = `加入圈子 ${title}`
  const ware = wareFor({ kind: 'CIRCLE_JOIN', name, price: fenOf(price), about: String(club), seller: owner })
  // A waiting member's fee keeps the date of the application. Other fees are at least 2.3 to 55.7
  // days old, depending on `at`: for a member of one day at place 2, the fee is dated 2.3 + 2.74 =
  // 5.04 days ago.
  const sale = order(
    Math.max(daysSince(created_at), status === membershipStatus.waiting ? 0 : 2.3 + (at % 40) * 1.37),
    { ware, by: uid },
  )
  // A function rather than a value, so that it reads the status when called: the fee stops being
  // refundable as soon as the membership is no longer waiting.
  sale.refundable = () => row.status === membershipStatus.waiting
})

/** Sample users who buy or reward an item. */
function audienceOf(item: Item, count: number): User[] {
  const others = people.slice(6).filter(({ id }) => id !== item.by)
  // Starts at a place derived from the item's id and takes neighbours from there, so that one
  // item's audience doesn't repeat a user while `count` is within the length of `others`.
  return Array.from({ length: count }, (_, at) => pick(others, chance(item.id, 31, others.length) + at))
}
/** A time between the item's publication and now, as the number of days ago. */
const since = (item: Item, place: number) => ((0.8 - place * 0.04) * (Date.now() - item.at)) / DAY
const read = items.filter((item) => isPublished(item) && item.earlier.like)

// `since` falls by 0.04 of the item's age per place and reaches zero at place 20, so an audience
// must not exceed 20 users. Later places would lie in the future.
for (const item of read.filter(({ price }) => price))
  audienceOf(item, 4 + chance(item.id, 32, 14)).forEach((user, at) =>
    purchases.set(user, item.id, true, ago(since(item, at))),
  )
// Has to come before the loop below, which turns purchases into orders.
purchases.set(
  admin,
  items.findLast(({ news_type, price }) => news_type === newsType.video && price)!.id,
  true,
  ago(1.6),
)
// Covers every purchase recorded so far, including any that were there before this code ran. A
// purchase added later would have no order.
for (const user of people)
  for (const { on, at } of purchases.of(user)) {
    order(daysSince(at), { ware: accessWare(itemOf(on)!), by: user.id })
  }

function reward(item: Item, days: number, past: Pick<Past, 'by' | 'price' | 'paid'>) {
  const { paid, pay_time } = order(days, { ...past, ware: rewardWare(item) })
  // An unpaid reward leaves an order but no entry in `rewards`. The entry takes its time from the
  // order, which may have moved it to fit the item's age.
  if (paid) rewards.set({ id: past.by }, item.id, true, pay_time)
}

/**
 * These two videos get no rewards from the code below, whatever their other values.
 */
const unrewarded = items.filter(({ news_type }) => news_type === newsType.video).slice(0, 2)
const rewarded = read.filter((item) => item.is_original === contentKind.original && !unrewarded.includes(item))
for (const item of rewarded)
  audienceOf(item, chance(item.id, 33, item.heat > 3000 ? 12 : 3)).forEach(({ id }, at) =>
    reward(item, since(item, at), { by: id, price: fenOf(pick([10, 5, 20, 6.6, 10, 8.8, 50], item.id + at)) }),
  )
// Each account gives five rewards, between 4.2 and 31.4 days ago at the earliest and latest
// settings. The second one, of 10, stays unpaid. Own items, untitled ones and those with a price
// are left out.
withWallet.forEach(({ id: by }, who) => {
  const liked = rewarded.filter((item) => item.title && !item.price && item.by !== by)
  ;[20, 10, 50, 10, 20].forEach((amount, at) =>
    reward(pick(liked, 20 + at * 9 + who), 4.2 + at * 6.3 + who, { by, price: fenOf(amount), paid: at !== 1 }),
  )
})

// Promotions

people.slice(0, 12).forEach(({ id: by }, who) => {
  // Pairs of an order kind and a record's id: at most two news items, one listing and one post per
  // user. A user with none of them simply places no order.
  const promoted = [
    ...items
      .filter(
        (item) =>
          item.by === by &&
          (item.news_type === newsType.article || item.news_type === newsType.video) &&
          isPublished(item),
      )
      .slice(0, 2)
      .map(({ id }) => ['NEWS_PROMOTE', id] as const),
    ...rooms
      .filter(({ with_user }) => with_user === by)
      .slice(0, 1)
      .map(({ id }) => ['HOUSE_TRAFFIC_PAY', id] as const),
    ...posts
      .filter((post) => post.by === by && post.type === postType.post)
      .slice(0, 1)
      .map(({ id }) => ['QW_TRAFFIC_PAY', id] as const),
  ]
  // `at + who` moves the choice on for each record and user, among the first three options of a
  // ware.
  promoted.forEach(([kind, id], at) =>
    order(1.4 + at * 2.6 + who * 0.3, { ...offered(kind, (at + who) % 3), by, about: String(id) }),
  )
})

// Services

for (const agency of agencies) {
  // Dates the order 365 days before the service runs out. If it ends in 100 days, `daysSince`
  // gives -100 and the order is 265 days old. An end more than 365 days ahead would put the order
  // in the future.
  const days = 365 + daysSince(agency.expired_time!)
  const by = membersOf(agency)[0]!.uid
  extendService(order(days, { ...offered('AGENCY_AUTH', 0), by, about: agency.uuid, channel: 'alipay' }))
}
extendService(
  order(120, { ...offered('MECHANISM_PUBLISH', 3), by: admin.id, agency: brokerAgency.id, channel: 'wechat' }),
)
const home = rooms.find(({ with_user }) => with_user === reader.id)!
extendService(order(70, { ...offered('PERSON_PUBLISH', 1), by: reader.id, about: home.uuid, channel: 'wechat' }))

// `recharge` and `earn` add recharges, incomes and withdrawals. In the end, each wallet has roughly the given `coins`
// and `balance`.

function recharge({ id: by }: User, coins: number) {
  // Relies on `order` crediting each paid recharge, which raises `coins` until the target is
  // reached. The fourth recharge is unpaid and adds nothing, so the loop just goes on. The last
  // one may overshoot the target, and a purse that already has enough gets none.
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
    // The first amount is the withdrawal still open, and is skipped if it is 0. The four older
    // ones are paid out.
    if (amount) payouts.push({ id: nextEntryId(), by, card, price: fenOf(amount), created_at, paidOut: at > 0 })
  })
  // Measured after the payouts were added, so that the incomes below make up for them as well.
  let lacking = fenOf(balance) - purseOf({ id: 0 }, by).income
  // Adds at least twelve incomes, even if nothing is lacking, so that each state occurs.
  for (let at = 0; lacking > 0 || at < 12; at++) {
    const [income_from, amount] = pick(incomes, at)
    // Places 0 to 4 are pending and 6 is frozen; 5 and all from 7 on are settled. Only settled
    // ones reduce `lacking`, so the others come on top of the balance.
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

const samplePassword = hashOf('123456')
for (const [user, coins, balance, withdrawing, card] of [
  [reader, 3200, 12_800, 800, '6222021001112345678'],
  [agent, 1400, 6300, 0, ''],
  [admin, 5200, 28_400, 2000, '6222021001112361516'],
] as const) {
  user.payPassword = samplePassword
  if (card) bankCards.set(user.id, card)
  recharge(user, coins)
  earn(user.id, card, balance, withdrawing)
}
// The agency's wallet is held under its `uuid` instead of a user's id. It has no open withdrawal
// and gets no recharges.
earn(brokerAgency.uuid, brokerAgency.bank_num!, 8600, 0)
// The records were added group by group, not by date. The invoices below take sales from the end
// of the list and need the oldest there.
for (const rows of [sales, earnings, payouts]) latestFirst<{ created_at: string }>(rows)

// Invoices

for (const user of withWallet) {
  const receiver = { SPRXM: user.card_name!, SPRSJ: user.phone, SPRYX: `reader${user.id}@example.com` }
  const title: InvoiceTitle =
    user === reader
      ? { ...receiver, FPTTLX: titleOwner.person, FPTTMC: user.card_name!, TYSHXYDM: user.card_number! }
      : { ...receiver, FPTTLX: titleOwner.company, ...agencyBilling(brokerAgency) }
  invoiceTitles.push({ ...title, id: nextInvoiceId(), by: user.id })
  for (const count of [2, 1, 2]) {
    // Asked again in each round, after the previous invoice was issued, and not once for all
    // three.
    const oldest = billableSales(user).slice(-count)
    // The buyer's type replaces the title's `FPTTLX`, as invoices use other constants for it than
    // stored titles. The first sale in `oldest` is its newest, and the invoice follows 1.2 days
    // after its payment: paid 10 days ago, invoiced 8.8 days ago. There has to be at least one
    // sale.
    issueInvoice(
      { ...title, FPLX: invoiceKind.ordinary, FPTTLX: user === reader ? invoiceBuyer.person : invoiceBuyer.company },
      oldest,
      ago(daysSince(oldest[0]!.pay_time) - 1.2),
    )
  }
}

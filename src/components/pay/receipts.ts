/** Asks the server whether orders are paid, and remembers purchases whose payment is not confirmed yet. */
import { QUIET } from '@/api/client'
import { queryOrder } from '@/api/news'
import { payStatus } from '@/model/money'
import { storage } from '@/platform/storage'
import { tabIdentity } from '@/store/session'
import { troubleOf } from '@/utils/answers'
import { pause } from '@/utils/pause'
import { asRecord, entriesOf, textOf } from '@/utils/untrustedRecord'
import type { Purchase } from './orders'

/** The server's receipt for a paid order. The server may learn of a payment a few seconds late, so it is asked up to
 *  `tries` times. */
export async function receiptOf(order: string, tries = 5) {
  let failure: unknown
  for (let n = 0; n < tries; n++) {
    if (n) await pause(1000)
    try {
      const answer = await queryOrder({ order }, QUIET)
      if (answer.data?.pay_statu === payStatus.paid) return answer
      failure = undefined
    } catch (error) {
      failure = error
    }
  }
  if (failure) throw failure
  return undefined
}

interface Unconfirmed {
  subject: string
  order: string
  at: number
}
const KEY = 'unconfirmedOrders'
const DAY = 86_400_000

/** Identifies a purchase by what is bought, and by the identity under which the user buys it. */
const subjectOf = ({ label, uuid, conapi, commodity, specification, price }: Purchase) =>
  JSON.stringify([tabIdentity(), label, uuid ?? conapi?.id, commodity, specification, Number(price)])

/** Orders of the last 24 hours whose payment the server hasn't confirmed, the newest first. They are kept in storage,
 *  since a phone may end the app while another app collects the money. */
const unconfirmed = () => entriesOf(storage.get(KEY), isRecent)
function isRecent(one: unknown): one is Unconfirmed {
  const stored = asRecord(one)
  return textOf(stored, 'order') !== '' && Date.now() - Number(stored.at) < DAY
}

export function forgetOrder(purchase: Purchase): void {
  const subject = subjectOf(purchase)
  const others = unconfirmed().filter((one) => one.subject !== subject)
  storage.set(KEY, others)
}

export const keepOrder = (purchase: Purchase, order: string): void =>
  storage.set(KEY, [{ subject: subjectOf(purchase), order, at: Date.now() }, ...unconfirmed()])

/** Returns the receipt if an earlier payment for this purchase has succeeded after all. Throws if the server can't
 *  tell: the user might otherwise pay twice. */
export async function earlierReceipt(purchase: Purchase) {
  const subject = subjectOf(purchase)
  const earlier = unconfirmed().find((one) => one.subject === subject)
  if (!earlier) return undefined
  return receiptOf(earlier.order, 1).catch((failure) => {
    if (troubleOf(failure).final) return undefined
    throw failure
  })
}

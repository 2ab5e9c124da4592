/** What the server knows of an order's payment, and the orders whose payment nobody has seen yet. */
import { QUIET } from '@/api/client'
import { queryOrder } from '@/api/news'
import { PlatformError } from '@/platform/failure'
import { storage } from '@/platform/storage'
import { openedFor } from '@/store/session'
import { pause } from '@/utils/pause'
import type { Purchase } from './orders'

/** The server's word that the order is paid. It may hear of a payment later than the payer does. */
export async function receiptOf(order: string, tries = 5) {
  let failure: unknown
  for (let n = 0; n < tries; n++) {
    if (n) await pause(1000)
    try {
      const answer = await queryOrder({ order }, QUIET)
      if (answer.data.pay_statu === 1) return answer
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

/** What an order is for, and for whom: some services are the acting agency's. */
const subjectOf = ({ label, uuid, conapi, commodity, specification, price }: Purchase) =>
  JSON.stringify([openedFor(), label, uuid ?? conapi?.id, commodity, specification, Number(price)])

/** They outlast the app: a phone may end it while another app collects the money. */
const unconfirmed = () => (storage.get<Unconfirmed[]>(KEY) || []).filter(({ at }) => Date.now() - at < DAY)

/** Keeps the latest order of the purchase until it is seen paid; without an order it has been. */
export function keepOrder(purchase: Purchase, order?: string): void {
  const subject = subjectOf(purchase)
  const others = unconfirmed().filter((one) => one.subject !== subject)
  storage.set(KEY, order ? [...others, { subject, order, at: Date.now() }] : others)
}

/** Without an answer nothing is ordered again: the earlier payment may have gone through. */
export async function earlierReceipt(purchase: Purchase) {
  const subject = subjectOf(purchase)
  const known = unconfirmed().find((one) => one.subject === subject)
  if (!known) return undefined
  return receiptOf(known.order, 1).catch((failure) => {
    if (failure instanceof PlatformError) throw failure
    return undefined
  })
}

/** Simulates the payment services. To pay, the app sends only the order's key. Title and amount come from the stored
 *  order, so that the buyer can't change them. */
import { Hono, type Context } from 'hono'
import { refuse } from './answers'
import { coinsOf } from '../src/utils/money'
import { markPaid } from './data/payments'
import { appMemberships, demandPayable, orderByPaymentKey } from './routes/wallet/payment'
import { sessionOf } from './sessions'

export const cashier = new Hono()

function orderOf(context: Context, key: string) {
  const session = sessionOf(context.req.header('authorization'))
  const order = orderByPaymentKey(key)
  if (!session || order?.by !== session.user.id) refuse(404, '订单不存在')
  if (order.paid) refuse(409, '该订单已支付')
  demandPayable(order)
  return order
}

cashier.get('/order', (context) => {
  const { ware, price } = orderOf(context, context.req.query('key') ?? '')
  return context.json({ title: ware.name, amount: coinsOf(price) })
})

cashier.post('/', async (context) => {
  const { key } = await context.req.json<{ key: string }>()
  markPaid(orderOf(context, String(key)))
  return context.json({})
})

cashier.get('/products', (context) => {
  const ids = (context.req.query('ids') ?? '').split(',')
  return context.json(
    appMemberships
      .filter(({ id }) => ids.includes(String(id)))
      .map(({ id, name, price }) => ({ productid: String(id), title: name, price })),
  )
})

import type { PayChannel, PlacedOrder } from '@/model/money'
import type { PayProvider } from '@/platform/payment'

interface Channel {
  name: string
  pay_type: PayChannel
  /** The app that collects the payment. Absent: the server takes it from the balance. */
  provider?: PayProvider
  /** What that app needs to know of the order. */
  orderInfo?(order: PlacedOrder): object | string
  /** What to say when the server never hears of the payment. */
  unpaid?: string
}

export const channels: readonly Channel[] = [
  {
    name: '微信支付',
    pay_type: 'wechat',
    provider: 'wxpay',
    orderInfo: ({ appid, noncestr, package: content, partnerid, prepayid, timestamp, sign }) => {
      return { appid, noncestr, package: content, partnerid, prepayid, timestamp, sign }
    },
    unpaid: '微信支付失败',
  },
  {
    name: '支付宝',
    pay_type: 'alipay',
    provider: 'alipay',
    orderInfo: ({ content = '' }) => content,
    unpaid: '支付宝支付失败',
  },
  { name: '钱包支付', pay_type: 'balance' },
]

export const WECHAT = 0
export const WALLET = 2

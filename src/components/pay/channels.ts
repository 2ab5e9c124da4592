/** The payment channels, in the order in which the payer sees them. */
import type { PayChannel, PlacedOrder } from '@/model/money'
import type { PayProvider } from '@/platform/payment'

export interface Channel {
  name: string
  pay_type: PayChannel
  /** The app that collects the payment. Without it the server charges the user's balance. */
  provider?: PayProvider
  orderInfo?(order: PlacedOrder): object | string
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

/** All channels but the wallet. */
export const moneyChannels = channels.filter(({ provider }) => provider)

/** An unknown type counts as WeChat. */
export const channelOf = (type?: string): Channel => channels.find(({ pay_type }) => pay_type === type) ?? channels[0]!

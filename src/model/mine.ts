import type { Flag, Id } from './answer'
import type { Commodity, Order } from './money'
import type { Person } from './user'

export interface Income {
  id: Id
  /** 1 赞赏, 2 付费文章, 3 付费圈子, 4 付费提问, 5 付费视频, 6 创作活动 */
  income_from: number
  status: number
  price: number
  created_at: string
}

/** Earned and withdrawn amounts, with the entries behind them. */
export interface Profit {
  count: number
  extract: number
  data: { commodity: Pick<Commodity, 'name' | 'price'>; options?: unknown }[]
}

/** A listing's paid service that runs out. */
export interface PaidService {
  id: Id
  user_service: {
    expire_time: string
    commodity_order: Pick<Order, 'order_from' | 'order_actual_price'> & { order_number: string; created_at: string }
  }
}

export interface BlockedUser extends Person {
  status?: Flag
}

import type { BareList, Id } from '@/model/answer'
import type { ContentOrder } from '@/model/money'
import { get } from './endpoint'

/** `all` includes the promotions. */
export type ShopKind = 'all' | 'news' | 'video' | 'circle'

export const getShop = get.path<{ order_type: ShopKind; page: Id }, BareList<ContentOrder>>(
  '/user/orderlist?order_type={order_type}&page={page}',
)

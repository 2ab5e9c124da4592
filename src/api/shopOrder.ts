import type { BareList, Id } from '@/model/answer'
import type { ContentOrder } from '@/model/money'
import { get } from './endpoint'

export type ShopKind = 'all' | 'news' | 'video' | 'circle' | 'promote'
/** `order` narrows the list to one order, `id` to the orders for one content. */
type ListArg = { order_type: ShopKind; page: Id; order?: Id; id?: string }

export const getShop = get.path<ListArg, BareList<ContentOrder>>(
  '/user/orderlist?order_type={order_type}&page={page}&order={order}&id={id}',
)

import type { Answer, Id } from '@/model/answer'
import type { Commodity, Order } from '@/model/money'
import type { Query } from './arguments'
import { create, get } from './endpoint'

type Group = { group: 'NEWS_PROMOTE' | 'QW_TRAFFIC_PAY' | 'HOUSE_TRAFFIC_PAY' }
type FormArg = { order_from: string; id: Id }

export const commodityList = get.params<Group, Commodity[]>('/commodity/{group}/list')
export const commodityOrderList = get.params<Query, Answer<Order[]>>('/order/promote/list')
/** The price of a paid article or video, and the `id` of the commodity to order for it. */
export const getNewsCommodityOrder = create.body<FormArg, Answer<{ id: Id; price: number }>>('/communal/pay/order-form')

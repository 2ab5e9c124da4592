import type { BareList, Id } from '@/model/answer'
import type { Order } from '@/model/money'
import type { NewsItem } from '@/model/news'
import type { Ids } from './arguments'
import { get } from './endpoint'

type ListArg = Ids<'page'> & { order_type: 'all' | 'news' | 'video' | 'circle' }
type Bought = Pick<Order, 'order_from' | 'order_total_price'> & { id: Id; created_at: string; news_list: NewsItem }

export const getShop = get.path<ListArg, BareList<Bought>>('/user/orderlist?order_type={order_type}&page={page}')

import type { BareList, Id } from '@/model/answer'
import type { Order } from '@/model/money'
import type { NewsItem } from '@/model/news'
import type { Person } from '@/model/user'
import type { Ids } from './arguments'
import { get } from './endpoint'

type ListArg = Ids<'page'> & { order_type: 'all' | 'news' | 'video' | 'circle' }
/** What was bought: an article, a video, or the membership of a circle, whose id is the `uuid` then. */
type Content = Pick<NewsItem, 'uuid' | 'title' | 'cover' | 'popularity'> & {
  write: Pick<Person, 'nickname'>
  comment_number: number
  created_at_str: string
}
type Bought = Pick<Order, 'order_from' | 'order_total_price'> & { id: Id; created_at: string; news_list: Content }

export const getShop = get.path<ListArg, BareList<Bought>>('/user/orderlist?order_type={order_type}&page={page}')

/** What can be paid for on a news item. */
import { wareFor } from './wares'
import { fenOf } from '../../src/utils/money'
import type { Item } from './news'

export const rewardFor = ({ title, uuid, by }: Item) =>
  wareFor({ kind: 'NEWS_REWARD', name: `赞赏《${title || '微文'}》`, about: uuid, seller: by })

export const accessTo = ({ news_type, title, uuid, by, price }: Item) =>
  wareFor({
    kind: news_type === 1 ? 'VIDEO_BUY' : 'NEWS_BUY',
    name: title,
    about: uuid,
    seller: by,
    price: fenOf(price),
  })

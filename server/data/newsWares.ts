/** What can be paid for on a news item. */
import { wareFor } from './wares'
import { newsType } from '../../src/model/news'
import { fenOf } from '../../src/utils/money'
import type { Item } from './news'
import { titleOf } from './newsRights'

/** The title as guests see it. An answer's title is its question, which some buyers may not be allowed to read. */
const nameOf = (item: Item) => titleOf(item, undefined) || '微文'

export const rewardWare = (item: Item) =>
  wareFor({ kind: 'NEWS_REWARD', name: `赞赏《${nameOf(item)}》`, about: item.uuid, seller: item.by })

export const accessWare = (item: Item) =>
  wareFor({
    kind: item.news_type === newsType.video ? 'VIDEO_BUY' : 'NEWS_BUY',
    name: nameOf(item),
    about: item.uuid,
    seller: item.by,
    price: fenOf(item.price),
  })

/** What can be paid for on a news item. */
import { wareFor } from './wares'
import { newsType } from '../../src/model/news'
import { fenOf } from '../../src/utils/money'
import type { Item } from './news'
import { titleOf } from './newsRights'

/** The title that guests see, because all buyers get the same title. An answer has the title of its question. If only
 *  followers may read the question, other buyers must not learn this title. */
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

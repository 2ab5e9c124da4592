/** Fills the reader's own lists and the creator centre. */
import { fileType, type NewDownload } from '../../src/model/download'
import { newsType } from '../../src/model/news'
import { posts } from '../data/circlePosts'
import { keepDownload } from '../data/downloads'
import { isPublished, items, newItem, type Item } from '../data/news'
import { addressOf, people, type User } from '../data/people'
import { fileReport } from '../data/reports'
import { findEstate } from '../data/projects'
import type { Room } from '../data/roomTypes'
import { ago, DAY } from '../data/seed'
import { brokerAgency, staffOf } from './cast'
import { samplePaper } from './papers'
import { homeFor } from './newsSamples'

const [reader, agent] = people as [User, User, ...User[]]
/**
 * Importing `homeFor` makes the sample news load first, so `items` is already filled and sorted
 * newest first. The list is taken before the refused draft below is added.
 */
const free = items.filter((item) => isPublished(item) && !item.price && !item.anonymous)
/**
 * Keeps the order of `free`, so it returns the newest matches, and fewer than `count` if there
 * aren't enough.
 */
const some = (count: number, fits: (item: Item) => unknown) => free.filter(fits).slice(0, count)

/**
 * Returns a function that turns an item into a download. The key must exist, so callers first
 * filter out items without a cover or file.
 */
const fromNews = (files_type: NewDownload['files_type'], key: (item: Item) => string | undefined) => (item: Item) => ({
  files_type,
  files_url: addressOf(key(item)!),
  with_news: item.id,
})
const picture = fromNews(fileType.picture, ({ cover }) => cover[0])
const pictures = some(5, (item) => item.news_type === newsType.micro && item.cover.length).map(picture)
const videos = some(4, (item) => item.news_type === newsType.video && item.is_download).map(
  fromNews(fileType.video, ({ files }) => files[0]),
)
const papers = some(4, (item) => item.news_type === newsType.article && item.files.length).map(
  fromNews(fileType.document, ({ files }) => files[0]),
)
const post = posts.find(({ images }) => images.length)!
/**
 * Mixes the kinds: picture, video, document, and again. Slicing past the end gives an empty array,
 * so the fifth picture stands alone and no gaps arise. The picture from a circle post comes last.
 */
const saved = [
  ...pictures.flatMap((one, at) => [one, ...videos.slice(at, at + 1), ...papers.slice(at, at + 1)]),
  { files_type: fileType.picture, files_url: addressOf(post.images[0]!), with_circles: post.id },
]
// The first file is dated 0.4 days ago, the next 2.1, then 3.8. Reversing stores the oldest first.
saved
  .map((file, at) => ({ ...file, by: reader.id, created_at: ago(0.4 + at * 1.7) }))
  .toReversed()
  .forEach(keepDownload)

const others = some(40, (item) => item.news_type === newsType.article && item.by !== reader.id)
const [own] = some(1, (item) => item.news_type === newsType.article && item.by === reader.id)
const reasons = (report_reason1: string, report_reason2: string, report_desc: string) => ({
  report_reason1,
  report_reason2,
  report_desc,
})
fileReport({ by: reader.id, user: people[31]!.id, ...reasons('内容违规', '营销广告', '多次私信推销商铺。') }, ago(9))
// The reports cover both directions: here the reader's own article is reported, while in the other
// two the reader reports a person and an article.
fileReport(
  { by: people[8]!.id, item: own!.id, ...reasons('内容低质', '错漏误导', '文中的单价与网签数据不符。') },
  ago(4),
)
fileReport({ by: reader.id, item: others.at(-1)!.id, ...reasons('内容违规', '谣言虚假', '正文没有数据来源。') }, ago(2))

items.push(
  newItem({
    news_type: newsType.micro,
    by: reader.id,
    body: '中介说这套房“包过贷款”，我把原话记在这里，批下来再来对照。',
    at: Date.now() - DAY * 0.6,
    draft: true,
    refused: true,
  }),
)
// The push put the new draft at the end, so the order by date has to be restored.
items.sort((a, b) => b.at - a.at)

// Some older articles by the brokers link to their listings.
for (const by of staffOf(brokerAgency).slice(0, 4)) {
  const isOwn = ({ with_user, info }: Room) => with_user === by && info?.FWYT === '普通住宅'
  // As `free` runs from new to old, the last two are the broker's oldest. Articles that already
  // have a link keep it.
  for (const item of free
    .filter((one) => one.by === by && one.news_type === newsType.article && !one.outer_chain)
    .slice(-2)) {
    const isThere = ({ with_room }: Room) => item.title.includes(String(findEstate(with_room)!.SSSQ))
    // Prefers a home in the area that the title names, then settles for another of the broker's
    // homes. The assertion needs each of these brokers to have one that `homeFor` accepts.
    const home = homeFor(300, (room) => isOwn(room) && isThere(room)) ?? homeFor(300, isOwn)!
    item.outer_chain = { type: 'room', id: home.uuid }
  }
}

// An existing qualification is kept, and in that case no certificate is drawn, because the right
// side isn't evaluated.
agent.qualification ??= {
  ZHMC: agent.nickname,
  ZHLX: '个人账号',
  ZZLX: '职业资格',
  ZZMC: '房地产经纪人',
  RZZL: samplePaper('qualification', '职业资格证书', { 资格名称: '房地产经纪人', 有效期至: '2029-06-30' }),
  ZLBH: 'FJ2019350200418',
  ZLQX: '2029-06-30',
  BCSM: '从业七年，主做思明区二手住宅。',
}

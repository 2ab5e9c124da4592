/** Sample notices and mentions. The reader has the most. */
import { newsType } from '../../src/model/news'
import { addNotice, messages, pageOf, type Deed, type StoredMessage } from '../data/messages'
import { isPublished, items, type Item } from '../data/news'
import { addressOf, people, type User } from '../data/people'
import { ago, pick } from '../data/seed'
import './newsSamples'

/**
 * Adds notices, recommendations and mentions for everyone in `people`, then puts the shared
 * `messages` list in order. Paths and pictures come from published news items, so the items must
 * exist before this code runs; the bare import of `newsSamples` sees to that. `notices` are the
 * same for all users, while `recommend` and `mention` vary with a running number. Sorting and
 * renumbering come last, because messages are added user by user and not by date.
 */
const out = (type: number) => items.filter((item) => item.news_type === type && isPublished(item) && !item.anonymous)
/**
 * `recommend` shows an item's first cover picture, so articles without a cover can't be used.
 */
const articles = out(newsType.article).filter(({ cover, price }) => cover.length && !price)
/**
 * Falls back to the first article if no title contains the word.
 */
const about = (word: string) => pageOf(articles.find(({ title }) => title.includes(word)) ?? articles[0]!)

type Notice = [title: string, content: string, picture: string, days: number, path: string]
const notices: Notice[] = [
  ['欢迎来到Quorvi', '完善个人资料，让大家更好地认识你。', 'river3-1s', 60, '/pages/mi/homePage/mi'],
  ['隐私政策更新', '我们补充了位置信息的使用说明。', 'park-2s', 21, '/pages/mi/homePage/privacyDetails?type=隐私政策'],
  [
    '创作活动“我家的第一束光”开始了',
    '发布一张清晨家中的照片，有机会获得首页推荐。',
    'living1-5s',
    9,
    '/pages/mi/common/createActivity',
  ],
  ['2.8.0版本更新', '首页新增“问道”频道，提问和找房放在一起。', 'tower2-1s', 6, '/pages/mi/versions/versions'],
  ['交易安全提醒', '签约前请核实产权与抵押，资金请通过监管账户支付。', 'desk', 2.4, about('合同')],
  ['本周热门文章已送达', '地铁沿线、旧房改造、存量房贷，三篇值得收藏的好文。', 'metro-3s', 0.3, about('地铁')],
]

const deeds: [Deed, string][] = [
  ['评论', '第二条底线我也有，抱抱。'],
  ['提到', '这篇就是受你的提问启发写的。'],
  ['关注', ''],
  ['回复', '同问，蹲一个答案。'],
  ['评论', '看房笔记写得真细，能加一个朝向的对比吗？'],
  ['提到', '你上次问的就是这个，快来看。'],
  ['回复', '我家也是这个户型，住了三年，冬天很暖和。'],
  ['提到', '这里说的情况和你家很像。'],
  ['评论', '收藏了，周末看房就照着这个问。'],
  ['关注', ''],
  ['提到', '想听听你的看法。'],
]
const mentioned = [newsType.video, newsType.article, newsType.question, newsType.answer].map(out)
const authors = people.slice(6)

/**
 * Messages older than three days count as read, 0.3 days after they came: one from 9 days ago was
 * read 8.7 days ago, and one from 2.4 days ago is unread.
 */
const dated = (days: number) => ({ created_at: ago(days), read_at: days > 3 ? ago(days - 0.3) : null })

function mention(user: User, n: number) {
  const [title, content] = pick(deeds, n)
  const own = items.filter((item) => item.by === user.id && isPublished(item) && !item.anonymous)
  // The kind of item changes after every third mention: 0 to 2 use the first list of `mentioned`,
  // 3 to 5 the second.
  const elsewhere = pick(pick(mentioned, Math.floor(n / 3)), n)
  // A new follower (关注) has no item, so the path below leads to the sender's page instead.
  // Comments and replies concern the user's own items, or someone's item from `elsewhere` if the
  // user has none.
  const item = title === '关注' ? undefined : title === '提到' || !own.length ? elsewhere : pick(own, n)
  const from = pick(
    authors.filter((one) => one !== user),
    user.id + n * 7,
  )
  const days = 0.2 + n * 0.9
  addNotice({
    to: user.id,
    type: 'call_me',
    title,
    content,
    path: pageOf(item ?? from),
    from: from.id,
    item: item?.id,
    ...dated(days),
  })
}

function recommend(user: User, item: Item, values: Pick<StoredMessage, 'type' | 'title'>, days: number) {
  const image = addressOf(item.cover[0]!)
  addNotice({ to: user.id, content: item.title, image, path: pageOf(item), ...values, ...dated(days) })
}

const occasions = ['你关注的话题有新文章', '你收藏的内容有更新', '本周精选', '你所在城市的楼市动态']

people.forEach((user, at) => {
  for (const [title, content, picture, days, path] of notices)
    addNotice({
      to: user.id,
      type: 'notify',
      title,
      content,
      path,
      image: addressOf(`seed/${picture}.svg`),
      ...dated(days),
    })
  for (let n = 0; n < 5; n++)
    recommend(
      user,
      pick(articles, n * 2),
      { type: 'push', title: pick(['今日必读', '编辑推荐', '晚间好文'], n) },
      0.4 + n * 1.5,
    )
  // Only the first user gets these. With the 25 mentions below, that makes up to 55 messages,
  // against 17 at most for others.
  for (let n = 0; n < (at ? 0 : 19); n++)
    recommend(user, pick(articles, n + 3), { type: 'notify', title: pick(occasions, n) }, 1.1 + n * 2.7)
  // Users without an introduction get no mentions.
  for (let n = 0; n < (at ? 6 : 25) && user.introduction; n++) mention(user, n)
})
messages.sort((a, b) => b.created_at.localeCompare(a.created_at))
// Gives later messages higher ids, as in normal use.
const ids = messages.map(({ id }) => id).toSorted((a, b) => b - a)
// The existing ids are only dealt out anew, so none is lost or used twice: 1, 2, 3 become 3, 2, 1
// from the newest message down. A message's id must not be stored elsewhere before this point.
messages.forEach((message, at) => (message.id = ids[at]!))

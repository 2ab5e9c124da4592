/** Notices of the product, and what other users did towards a user. */
import type { MessageType } from '../../src/model/message'
import { itemOf, items, pageOfItem, type Item } from './news'
// Some messages are about them.
import '../samples/newsSamples'
import { addressOf, people, userOf, type User } from './people'
import { follows } from './relations'
import { ago, sequence, stamp } from './seed'

export interface StoredMessage {
  id: number
  to: number
  type: MessageType
  title: string
  content: string
  image?: string
  path?: string
  /** Who acted, and on what. */
  from?: number
  item?: number
  read_at: string | null
  top: number
  created_at: string
}

const nextMessage = sequence(40_001)
/** Latest first. */
export const messages: StoredMessage[] = []

type New = Pick<StoredMessage, 'to' | 'type' | 'title' | 'content'> & Partial<StoredMessage>
export function leave(message: New): void {
  messages.unshift({ id: nextMessage(), read_at: null, top: 0, created_at: stamp(), ...message })
}

/** What a message leads to: the item, or who acted. */
const pageOf = (from: User, item?: Item) =>
  item ? pageOfItem(item) : `/pages/mi/information/ownHomepage?id=${from.id}`

/** Tells a user that another one did something towards him, unless he doesn't want to hear of it. */
export function tell(
  to: number,
  from: User,
  deed: '评论' | '回复' | '提到' | '关注',
  { item, content = '' }: { item?: Item; content?: string } = {},
): void {
  const user = userOf(to)
  const deaf = user?.comment_notify === 2 || (user?.comment_notify === 1 && !follows.has(user, from.id))
  if (!user || user === from || (deaf && (deed === '评论' || deed === '回复'))) return
  const path = pageOf(from, item)
  leave({ to, type: 'call_me', title: deed, content, path, from: from.id, item: item?.id })
}

const news: [string, string, string, number][] = [
  ['欢迎来到Quorvi', '完善兴趣标签，首页会更懂你。', 'river3-1s', 40],
  ['青少年模式使用说明', '家长可以在“设置-青少年模式”中开启。', 'park-2s', 21],
  ['创作活动“我家的第一束光”开始了', '发布一张清晨的家，有机会获得首页推荐。', 'living1-5s', 9],
  ['2.8.0版本更新', '首页新增“问道”频道，提问和找房放在一起。', 'tower2-1s', 6],
  ['交易安全提醒', '签约前请核实产权与抵押，资金请通过监管账户支付。', 'desk', 2.4],
  ['本周热门文章已送达', '地铁沿线、旧房改造、存量房贷，三篇值得收藏的好文。', 'metro-3s', 0.3],
]
const deeds: ['评论' | '回复' | '提到' | '关注', string, number][] = [
  ['关注', '', 12],
  ['评论', '看房笔记写得真细，能加一个朝向的对比吗？', 5],
  ['回复', '同问，蹲一个答案。', 3.2],
  ['关注', '', 1.8],
  ['提到', '这篇就是受一舟同学的提问启发写的。', 0.9],
  ['评论', '第二条底线我也有，抱抱。', 0.2],
]

people.forEach((user, at) => {
  for (const [title, content, picture, days] of news) {
    const read_at = days > 3 ? ago(days - 0.5) : null
    const image = addressOf(`seed/${picture}.svg`)
    leave({ to: user.id, type: 'notify', title, content, image, read_at, created_at: ago(days) })
  }
  if (!user.introduction) return
  const own = items.filter(({ by, draft, anonymous }) => by === user.id && !draft && !anonymous)
  deeds.forEach(([title, content, days], n) => {
    const from = people[(at + n * 7 + 6) % people.length]!
    const item = title === '关注' ? undefined : own[n % Math.max(1, own.length)]
    if (from === user || !from.introduction || (title !== '关注' && !item)) return
    const path = pageOf(from, item)
    const read_at = days > 2 ? ago(days - 0.3) : null
    leave({
      to: user.id,
      type: 'call_me',
      title,
      content,
      path,
      from: from.id,
      item: item?.id,
      read_at,
      created_at: ago(days),
    })
  })
})
messages.sort((a, b) => b.created_at.localeCompare(a.created_at))

export const itemBehind = (message: StoredMessage) => itemOf(message.item)

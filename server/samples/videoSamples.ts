/** Gives some of the sample videos links, labels, a place or a comment thread. */
import { newsType } from '../../src/model/news'
import { clubs } from '../data/circles'
import { addComment, commentsOn, removeComments } from '../data/comments'
import { items, newTag, topicCalled, type Item } from '../data/news'
import { people } from '../data/people'
import { pick } from '../data/seed'
import { usersWithProfile } from './cast'
import { homeFor } from './newsSamples'

/**
 * The start of the title must match a sample video. If a title changes, the result is undefined,
 * and the code below throws while the module loads.
 */
const called = (start: string) =>
  items.find(({ news_type, title }) => news_type === newsType.video && title.startsWith(start))!

const toLet = homeFor(2500, ({ ZJ, HX }) => ZJ && HX?.startsWith('1室1厅'))!
const club = clubs[1]!
const shop = 'https://shop.example.com/item/'

const rental = called('两千五的一居室')
const series = newTag('租房实地看', rental.by)
// Puts the author's other videos into the new series as well. Those that already have a tag keep
// it.
items
  .filter(({ by, tag, news_type }) => by === rental.by && news_type === newsType.video && !tag)
  .forEach((item) => (item.tag = series.id))

/**
 * Each key is the start of a video's title, and its values replace the item's own. Arrays are
 * replaced whole, which is why `topics` repeats the existing ones.
 */
const extras: Record<string, Partial<Item>> = {
  三分钟走完: { body: '从南门进，穿过中庭和儿童区，坐电梯上18楼。一镜到底，没有加滤镜。' },
  改造前后: { body: '拆掉半堵墙，换了一扇窗，下午四点的光终于照到了餐桌。' },
  两千五的一居室: {
    body:
      '挂两千六，谈到两千五。四十二平，朝南，步行到地铁口六分钟。厨房能站下两个人，卫生间有窗，这个价位里不多见。' +
      '缺点也说清楚：临街的一面早上七点以后有车声，热水器用了八年。' +
      '看房时记得把水龙头和空调都开一遍，押金怎么退、家电坏了谁来修，都写进合同里。',
    topics: [...rental.topics, topicCalled('买房&租房').id],
    mentioned: [people[1]!.id],
    label: 5,
    place: { address_name: '前埔中路', address: '厦门市思明区前埔中路', longitude: 118.1642, latitude: 24.4706 },
    outer_chain: { type: 'room', id: toLet.uuid },
    room: toLet.id,
    circle: club.id,
  },
  坐在店门口: { outer_chain: { type: 'jd', url: `${shop}tally-counter` } },
  打开手机银行: { outer_chain: { type: 'circle', id: club.id } },
  定金和订金: { restricted: '仅粉丝可评论', label: 3 },
  傍晚的海边: { outer_chain: { type: 'taobao', url: `${shop}pocket-tripod` } },
}
for (const [start, values] of Object.entries(extras)) Object.assign(called(start), values)

removeComments(commentsOn(called('抢先看新地铁站')))

const tour = called('三分钟走完')
/**
 * The cast is needed because `map` returns an array of unknown length.
 */
const [asker, neighbour, visitor] = [5, 9, 14].map((at) => pick(usersWithProfile, at)) as [number, number, number]
/** `to` is the index of the line that this one answers. */
const thread: [by: number, to: number | undefined, text: string][] = [
  [asker, undefined, '18楼早高峰等电梯要多久？两梯四户够不够用？'],
  [tour.by, 0, '我八点十分掐过表，两分钟左右能下到一楼。'],
  [asker, 1, '比我现在住的地方快多了，周末约你看看。'],
  [neighbour, 0, '住了三年，只有搬家的日子会等得久一点。'],
  [visitor, 3, '请问顶上几层夏天热不热？'],
  [neighbour, 4, '屋面做过隔热，次顶层基本没感觉。'],
]
/**
 * Holds the new comments' ids in the order of `thread`, so a line can answer only an earlier one.
 */
const ids: number[] = []
for (const [line, [by, to, text]] of thread.entries()) {
  // Spaces the six lines two minutes apart, the first 12 minutes ago and the last 2.
  const at = Date.now() - (thread.length - line) * 120_000
  // Compares with undefined because 0 is a valid index: a test for truthiness would turn the
  // answers to the first line into new threads.
  const parent = to === undefined ? undefined : ids[to]
  // `earlier` runs 12, 9, 6, 3, 0, 0. Without `Math.max` the last would be -3.
  ids.push(addComment({ on: tour.id, by, text, at, parent, earlier: Math.max(0, 12 - line * 3) }).id)
}

/** What hangs on listings: agents' reviews, comment rules, entry drafts, valuations, reports and price notices. */
import type { AgentReview, CommentSettings } from '../../src/model/room'
import type { PastValuation } from '../../src/model/valuation'
import type { Bag } from '../../src/api/endpoint'
import { comments } from './projects'
import { nextCommentId } from './projectTypes'
import { residents } from '../samples/cast'
import { rows } from './rooms'
import { agoWithin, pick, sequence, stamp } from './seed'

interface Draft {
  key: string
  by: number
  data: Bag
  create_time: string
}

interface Filed {
  id: number
  by: number
  about: string
  content: Bag
  created_at: string
}

const nextId = sequence(71_001)

const points = [
  '南北通透，客厅连阳台七米二，下午有两小时斜阳。业主换房急售，价格可以坐下来谈。',
  '满五唯一，税费只有契税；学区名额未使用，房本在手，随时可以网签。',
  '中间楼层不临街，一梯两户，电梯去年刚换新。楼下就是公园和菜市场。',
  '精装保养如新，厨卫两年前翻新，家具家电可以全部留下，拎包入住。',
  '户型方正没有暗间，三面采光。步行九分钟到地铁口，下雨也不用打伞。',
]
const businessPoints = [
  '位置醒目，门前好停车。产权清晰，税费可以帮您先算清楚。',
  '格局方正、柱子少，水电都按商用配好，接手不用大改。',
  '周边入驻率高，租客稳定，自用或者出租都合适。',
]
const surroundings = [
  '出门三百米有生鲜超市和社区食堂，隔壁是口袋公园，晚饭后散步的人很多。',
  '两条地铁线步行可达，小学和幼儿园都在同一侧，不用过马路。',
]

/** By the sales-centre row that they are about. */
export const agentReviews = new Map<number, AgentReview & { by: number }>(
  rows
    .filter(({ room, keeper, status }, at) => room?.JYLX === '出售' && keeper && status === 5 && at % 5 !== 4)
    .map(({ id, keeper, room }, at) => [
      id,
      {
        id: nextId(),
        sales_center_id: id,
        by: keeper,
        selling_points: pick(room?.business ? businessPoints : points, at),
        unit_types_desc: '客厅和主卧朝南，次卧与书房相连，收纳空间集中在入户一侧。',
        community_introduction: '人车分流，物业每天巡楼两次，快递柜和充电桩都在地库入口。',
        surrounding_supporting: pick(surroundings, at),
        other_desc: '看房请提前一小时联系，钥匙在店里。',
      },
    ]),
)

export const saveAgentReview = (review: AgentReview, by: number) =>
  void agentReviews.set(Number(review.sales_center_id), { ...review, id: review.id || nextId(), by })

export const commentRules = new Map<number, CommentSettings>()

const remarks = [
  '这个小区住了六年，物业响应快，电梯基本不用等。',
  '上周去看过，比照片里还亮一点，就是厨房稍窄。',
  '请问车位是一起卖的吗？',
  '楼下早餐店很多，适合上班早的人。',
  '价格比同小区上一套低了十来万，值得去看看。',
  '学区今年有调整，建议先打电话到学校问清楚。',
]
rows
  .filter(({ room, status }) => room && status === 5)
  .forEach(({ room }, at) => {
    for (let n = 0; n < (at + 3) % 4; n++)
      comments.push({
        id: nextCommentId(),
        on: room!.uuid,
        by: pick(residents, at * 3 + n * 5),
        content: pick(remarks, at + n),
        created_at: agoWithin(room!, 1 + at * 0.5 + n * 2),
        likes: (at * 5 + n * 3) % 12,
      })
  })

/** Oldest first: pages offer the last one. */
export const drafts: Draft[] = []
export function saveDraft(by: number, data: Bag, key?: string): Draft {
  const known = drafts.find((draft) => draft.by === by && draft.key === key)
  if (known) dropDraft(by, known.key)
  const draft = { key: known?.key ?? `draft-${nextId()}`, by, data, create_time: stamp() }
  drafts.push(draft)
  return draft
}
export const dropDraft = (by: number, key: string) => {
  const at = drafts.findIndex((draft) => draft.by === by && draft.key === key)
  if (at >= 0) drafts.splice(at, 1)
}

export const valuations: (PastValuation & { by: number })[] = []
export const keepValuation = (
  valuation: Omit<PastValuation, 'id' | 'created_at'> & { by: number },
  created_at = stamp(),
) => void valuations.unshift({ ...valuation, id: nextId(), created_at })

export const filed: Filed[] = []
export const file = (by: number, about: string, content: Bag) =>
  void filed.unshift({ id: nextId(), by, about, content, created_at: stamp() })

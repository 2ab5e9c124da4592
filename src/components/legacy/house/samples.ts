/** The sample content of mock-up pages. Its ids and its phone number exist in the local back end's sample data. */
import type { MediaGroup } from '@/components/detail/MediaGallery.vue'
import type { HouseTypeCard } from '@/components/project/HouseTypeCards.vue'
import type { Project } from '@/model/project'
import { facts, pairs } from './facts'

/**
 * `projects` counts its ids up from `project`, so the six of them use 61035 to 61040.
 */
export const sample = { partner: 1002, phone: '13800000002', listing: 30001, project: 61035, agency: 5001 }

export const picture = (name: string) => `seed/${name}.svg`

/**
 * One group per entry, in the order of the keys, with a single picture in it: `{ 视频: 'estate-0' }`
 * becomes the title "视频" with "seed/estate-0.svg".
 */
export const slides = (pictures: Record<string, string>): MediaGroup[] =>
  Object.entries(pictures).map(([title, name]) => ({ title, children: [picture(name)] }))

export const workbenchSlides = slides({ 视频: 'estate-0', 效果图: 'tower1-0', 实景图: 'living1-0', 区位图: 'metro-0' })
export const tags = ['地铁房', '低总价', '小户型', '厦门']
export const place = { lat: 24.5331, lng: 118.1836, address: '湖里区五缘湾环湾路与金湖路交汇处' }

/** In the order of the tabs. */
export const nearby = [
  { '12路公交站': 50, 地铁1号线: 222 },
  { 五缘湾实验小学: 220, 五缘湾高级中学: 888 },
  { 五缘湾社区医院: 20, 湖里区中心医院: 808 },
  { 邻里生鲜超市: 1220, 五缘湾购物中心: 1808 },
].map((places) => Object.entries(places).map(([name, metres]) => ({ name, distance: `${metres}m` })))

/**
 * The callback makes a new object for each of the eleven cards, so a change to one doesn't reach
 * the others.
 */
export const houseTypes = Array.from({ length: 11 }, (): HouseTypeCard => ({
  plan: picture('plan-2'),
  title: '3室2厅2卫',
  lines: ['建筑面积98㎡/朝南'],
  price: '约263万/套',
}))

/**
 * The eight figures become four lines of two and the amenities one line each, while `service`
 * stays a plain record that isn't yet turned into facts.
 */
export const guide = {
  figures: pairs({
    '楼栋总数：': '12栋',
    '总户数：': '650户',
    '总建筑面积：': '14万㎡',
    '占地总面积：': '5万㎡',
    '容积率：': '2.35%',
    '绿化率：': '35%',
    '车位数：': '678个',
    '车位比：': '1:0.9',
  }),
  service: { '物业费：': '2.5元/㎡/月', '物业公司：': '安里物业' },
  amenities: facts({
    '小区配套：': '游泳池、篮球场、健身房、小区花园、豪华大堂、活动中心、儿童乐园',
    '项目印象：': '环境安静、绿化率高、人车分流、交通方便、配套齐全、户型方正、采光充足、物业负责',
  }),
}

/**
 * `as const` keeps the place of each value in its row, so that `DJ` is typed as a number and the
 * rest as texts. The columns must stay in the order in which they are unpacked below. `hots` is
 * derived from the price and lies between 120 and 989: 56800 leaves 250 when divided by 870, which
 * gives 370.
 */
export const projects = (
  [
    ['澜悦湾', 'estate-0', '湖里区', '五缘湾', '临山临水、地铁沿线、高端社区', 56800],
    ['青禾里', 'tower1-1', '集美区', '集美新城', '公园社区、文化学区、高性价比', 27600],
    ['听潮府', 'tower2-2', '思明区', '会展', '临山临水、高端社区、CBD社区', 68500],
    ['云上集', 'river2-3', '同安区', '西柯', '地铁沿线、高性价比、红盘头盘', 19800],
    ['星屿城', 'tower3-4', '翔安区', '新店', '地铁沿线、交通便利、运动社区', 21500],
    ['沧海云庐', 'river4-5', '海沧区', '海沧湾', '临山临水、公园社区、住宅', 34200],
  ] as const
).map(([LPMC, cover, district, SSSQ, LPBQ, DJ], at): Project => ({
  id: sample.project + at,
  LPMC,
  LPFM: picture(cover),
  LRLX: '住宅',
  XSZT: '在售',
  LPMJ: '89-143',
  SSCQ: `福建省-厦门市-${district}`,
  SSSQ,
  LPBQ,
  DJ,
  hots: 120 + (Number(DJ) % 870),
}))

export const company = '安居置业'
export const agent = { name: '林晓雯', avatar: picture('f2') }
/**
 * `agent` is the first of them and thereby also gets the first role.
 */
export const people = [agent, { name: '许文博', avatar: picture('f6') }, { name: '苏雨桐', avatar: picture('f4') }]
/**
 * Matches roles and people by position, so a role without a person at its index would have just
 * its label.
 */
export const roles = ['录入人', '维护人', '实勘人'].map((label, at) => ({ label, ...people[at] }))

export const longNote =
  '今天上午和业主通了电话，对方确认房子仍在出售，价格可以小幅商量，希望买方首付不低于五成。房子目前空置，钥匙放在门店，工作日和周末都可以带看，提前半小时告知即可。业主提到去年刚换过厨房的水管和两台空调，家具家电可以全部留下。小区地下车位另售，如果一并购买，总价还能再优惠一些。下周三业主回厦门，可以安排意向客户到店面谈，届时请带上相关资料。'

/**
 * The counts in `info` are fixed texts and don't follow from the length of the lists.
 */
export const summaries = {
  follow: {
    info: '近7天2条/共7条',
    followList: people.slice(0, 2).map(({ name }) => ({ name, time: '2022-10-10', cen: longNote })),
  },
  takeLook: { info: '近7天1条/共7条', followList: [{ name: agent.name, time: '2022-10-10', cen: '带看成功' }] },
}

/*
 * Builds the visits to the housing pages: lists, details, comparisons, estates and the agents of a
 * shop. Sample rooms are chosen at load, one for each mix of kind and deal, and both the queries
 * and many expected texts are derived from them. Small helpers write the texts that homes or
 * business rooms have in common, and the tables pair each page or room with its texts. Prices and
 * areas that are written out instead must be kept in step with the data.
 */
import { estates } from '../../server/data/projects'
import { people } from '../../server/data/people'
import { onShelf, rooms, rowOf } from '../../server/data/rooms'
import type { Room } from '../../server/data/roomTypes'
import { top } from '../app'
import type { Visit } from '../visit'

const DETAIL = 'pages/houseDetail'
const xiamen = { city: 350200, cityName: '厦门市' }

/**
 * Takes the first room of this kind and deal that belongs to a `with_mechanism` and is on the
 * shelf. If none qualifies, the texts built below throw at load.
 */
const ofKind = (LRLX: string, JYLX: string) =>
  rooms.find((one) => one.LRLX === LRLX && one.JYLX === JYLX && one.with_mechanism && onShelf(one))!
const named = (wanted: string) => rooms.find(({ name }) => name === wanted)!
/**
 * This one room supplies several keys, each passed as `id`: `with_room` opens the estate,
 * `with_mechanism` the shop's rooms and staff, and `rowOf(home).id` the list of viewings.
 */
const home = named('湖滨里 南北通透 满五唯一')
const villa = named('联排别墅 前后带花园')
const [flat, shop, letShop] = [ofKind('住宅', '出租'), ofKind('商铺', '出售'), ofKind('商铺', '出租')]
const [office, letOffice] = [ofKind('写字楼', '出售'), ofKind('写字楼', '出租')]
/**
 * The counterpart of `ofKind`: a room with no `with_mechanism` and a sale price other than 0. Its
 * shelf state is not tested.
 */
const owners = rooms.find((one) => !one.with_mechanism && one.SJ)!
/**
 * Order matters here, since the project comparison takes the first two and expects 澜悦湾 before 青禾里.
 */
const projects = estates.filter(({ fresh, XSZT }) => fresh && XSZT === '在售')

/**
 * Goes from the room's `with_user` to that person's nickname. It throws for a room whose keeper is
 * not in `people`, so `details` leaves it out for `owners`.
 */
const keeperOf = (room: Room) => people.find(({ id }) => id === room.with_user)!.nickname
const ofHome = (room: Room) => [room.name!, `${room.HX} 房型 ${room.MJ}㎡ 建筑面积`, `朝向： ${room.CX}`]
/**
 * Only for rooms with a `business` record; a home would throw on the next line.
 */
function ofBusiness({ name, business }: Room) {
  const { MJ, ZXQK, WYZT, TCWLX, JJQK } = business!.business_info as Record<string, string>
  // Rent data decides whether the deposit and the term are expected, so rooms for sale get five
  // texts and rooms to let get seven. The term is a fixed text and not read from the room.
  const rent = business!.business_rent
  return [
    name!,
    `${MJ}㎡ 面积`,
    `装修： ${ZXQK}`,
    `类型： ${WYZT}`,
    `停车位： ${TCWLX} 家具： ${JJQK}`,
    ...(rent ? [`押金： ${String(rent.YJ)}元`, '租期： 12~60个月'] : []),
  ]
}

/**
 * Unit prices are written out: 585万元 for 86㎡ gives 68023.26, and 17100 a month for 261㎡ gives 2.18
 * a day, taking 30 days to a month.
 */
const details: [Room, string[]][] = [
  [villa, [...ofHome(villa), `${villa.SJ}万 售价`, '套内： 暂无数据', '用途： 别墅', `热度 ${keeperOf(villa)}`]],
  [flat, [flat.name!, `${flat.ZJ}元/月 租金 ${flat.HX} 房型 ${flat.MJ}㎡ 建筑面积`, `热度 ${keeperOf(flat)}`]],
  [shop, [...ofBusiness(shop), '585万元 售价 68023.26元/m² 单价', '业态： 餐饮、零售']],
  [letShop, [...ofBusiness(letShop), '5500元/月 月租金 2.51元/m²/天 日租金', `热度 ${keeperOf(letShop)}`]],
  [office, [...ofBusiness(office), '793万元 售价 18791.47元/m² 单价', '工位数量： 56-112 隔间数量： 2 老板间数量： 1']],
  [letOffice, [...ofBusiness(letOffice), '17100元/月 月租金 2.18元/m²/天 日租金', `热度 ${keeperOf(letOffice)}`]],
  [owners, [...ofHome(owners), `${owners.SJ}万 售价`]],
]
/**
 * Each page name is completed to a path under `eightPage` in the export and visited with the same
 * city. The lists show whole unit prices, so 568万元 for 118.6㎡ reads 47892 here, where the
 * comparison page expects 47892.07.
 */
const lists: [string, string[]][] = [
  ['secondHouse', [`${home.name} 3室2厅2卫/118.6㎡/思明区 湖滨里 满五年 学区房 地铁房 景观房 568万元 47892元/m²`]],
  ['thirdHouse', [`${flat.name} ${flat.HX}/${flat.MJ}㎡/翔安区 新店星苑 精装修 有电梯 ${flat.ZJ}元/月`]],
  ['fourHouse', [`${shop.name} 86㎡ 湖滨商业街 商铺 出售 临街 可餐饮 精装修 585万元 68023元/m²`, '5500元/月']],
  ['newHouse', ['在售 澜悦湾 住宅/建面68-110m²/湖里区 五缘湾 临山临水 地铁沿线 高端社区 56800元/m²', '尾盘 木棉公馆']],
  ['findHouse', [`二手 思明区 ${home.hots} ${home.name}`, `租赁 翔安区 ${flat.hots} ${flat.name}`]],
]

/**
 * In the `details` entries `uuid` is renamed to `id` to fit the query, and the kind and the deal
 * travel with it.
 */
export default [
  ...lists.map(([name, shows]) => ({ path: `pages/home/eightPage/${name}`, query: xiamen, shows })),
  {
    path: 'pages/home/eightPage/serve',
    shows: ['厦门悦邻物业服务有限公司 物业运营 地址：厦门市同安区环城西路77号 导航 主营业务：物业服务'],
  },
  ...details.map(([{ uuid: id, JYLX, LRLX }, shows]) => ({
    path: `${DETAIL}/roomDetail/index`,
    query: { id, JYLX, LRLX },
    shows,
  })),
  {
    path: `${DETAIL}/roomDetail/index`,
    query: { id: home.id },
    // Asks for a comparison, which the last expected text, 选择一个进行对比, depends on; the texts before
    // it describe the home itself.
    steps: (page) => top(page).getByRole('button', { name: '对比' }).click(),
    shows: [
      '小区： 湖滨里|思明区-湖滨',
      '单价： 47892元/m²',
      '楼层： 高（共18层）',
      '电梯： 是 年代： 2012',
      '装修： 精装修',
      '房源编码： 3502030001',
      '抵押情况： 有 户口名额： 有户口，可迁出 房屋年限： 满五年',
      '林晓雯 客厅比照片里更宽敞',
      '4.79 万元/m² 同小区热卖房源',
      '安居置业 6 经纪人数',
      '选择一个进行对比 四房适合改善 下班后可看 临湾独栋 三代同住',
    ],
  },
  {
    path: `${DETAIL}/secondHouse/index`,
    query: { id: home.with_room },
    shows: [
      '总楼栋数: 8 总户数 964个 所属城区: 福建省/厦门市/思明区 所属商圈: 湖滨 行政地址: 湖滨南路128号',
      '均价 2套 在售房源 4套 历史成交',
      '湖滨里 一期 568万 3室2厅2卫 118.6m²',
    ],
  },
  ...[
    {
      room: villa,
      shows: ['售价: 1557 万元 单价: 58097.01 元/平 面积: 268 ㎡', '套内面积: 214 ㎡', '是否满N: 满两年'],
    },
    { room: flat, shows: [`租金: ${flat.ZJ} 元/月 付款方式: 押一付一`, '家具: 双人床、衣柜、桌椅、沙发 家电: 冰箱'] },
    { room: shop, shows: ['售价: 585 万元 单价: 68023.26 元/平 面积: 86 ㎡', '产权结构: 二手独有 抵押情况: 无'] },
    { room: letShop, shows: ['押金: 11000 元 缴租频率: 3 个月 最短租期: 12 个月 最长租期: 60 个月'] },
    { room: office, shows: ['隔间数量: 2 老板间数量: 1', '现有租赁情况: 有租约，带租约转让'] },
    { room: letOffice, shows: ['租金: 17100 元/月 面积: 261 ㎡', '停车位类型: 无车位 装修情况: 简装装修'] },
  ].map(({ room, shows }) => ({ path: `${DETAIL}/more/moreInfo`, query: { id: room.uuid }, shows })),
  {
    path: `${DETAIL}/roomDetail/contrastPage`,
    query: { id: villa.uuid, oid: home.uuid, type: 'house' },
    shows: [
      `${villa.name} ${home.name} 价格 总售价 1557万元 568万元 单价 58097.01元/平 47892.07元/平`,
      '产权面积 268 118.6 套内面积 214 92.5 楼层 中层 共(3层) 高层 共(18层) 朝向 东南 南',
    ],
  },
  {
    path: `${DETAIL}/roomDetail/contrastPage`,
    query: { id: office.uuid, oid: named('泗水金融港 豪装办公室 地铁直达').uuid, type: 'house' },
    shows: ['793万元 922万元', '面积 422 256', '停车位类型 免费使用 无车位 装修 精装修 豪华装修'],
  },
  {
    path: `${DETAIL}/roomDetail/contrastPage`,
    query: { id: projects[0]!.id, oid: projects[1]!.id, type: 'project' },
    shows: [
      '澜悦湾 青禾里 价格 均价 56800元/m² 27600元/m²',
      '占地面积 18000m² 19370m² 建筑面积 62000m² 66210m² 绿化率 30% 31%',
      '总户数 640 692 规划车位 576 623',
    ],
  },
  {
    path: `${DETAIL}/moreRoom/moreRoom`,
    query: { id: home.with_mechanism },
    shows: ['商办 海沧区', '422㎡ 沧江国际 写字楼 出售'],
  },
  {
    path: `${DETAIL}/morePersonnel/morePersonnel`,
    query: { id: home.with_mechanism },
    shows: ['林晓雯 15 私信', '曾婉婷 49 私信'],
  },
  {
    path: 'pages/house/list/sameProjectHouse',
    query: { id: home.with_room },
    shows: ['湖滨里 次卧合租 朝南 拎包入住 1室0厅1卫/19㎡/思明区 湖滨里', '1800元/月', '461万元 47871元/m²'],
  },
  { path: `${DETAIL}/more/moreLookList`, query: { id: rowOf(home).id }, shows: ['曾婉婷 客户最在意学区'] },
  { path: `${DETAIL}/more/map` },
] satisfies Visit[]

/** The customers, viewings, leads and contracts of the sample agents. */
import dayjs from 'dayjs'
import {
  contractStatus,
  customerStatus,
  dealType,
  feedbackStatus,
  leadStatus,
  type Contract,
  type Demand,
  type LeadAction,
} from '../../src/model/customer'
import { brokerAgency, usersWithProfile, staffOf } from './cast'
import { textsFor } from './homeTexts'
import { homeCommunities } from './projectSamples'
import { showcase } from './roomSamples'
import { listingStatus } from '../../src/model/room'
import { rooms, rowOf, rows } from '../data/rooms'
import type { Room } from '../data/roomTypes'
import { ago, agoWithin, DAY, latestFirst, pick, stamp } from '../data/seed'
import {
  makeDemand,
  makeNote,
  nextActionId,
  nextClientId,
  nextDealId,
  nextWatchId,
  type StoredLead,
  type Client,
  type Deal,
  type Watch,
} from '../data/customerTypes'

const names = `
陈女士 黄先生 林先生 张太太 吴先生 郑女士 王先生 蔡女士 许先生 叶女士 洪先生 苏女士
柯先生 杨女士 谢先生 邱女士 曾先生 颜女士 罗先生 潘女士 连先生 卢女士 庄先生 魏女士
纪先生 施女士 方先生 戴女士 白先生 温女士 石先生 江女士 范先生 彭女士 钟先生 傅女士`
  .trim()
  .split(/\s+/)

const noteTexts = [
  '周六带看湖滨里，客户想再看一套高层。',
  '预算上调到四百五十万，等待新房源。',
  '已发三套房源资料，约了下周二下午看房。',
  '客户家里老人来厦门，看房时间改到月底。',
  '对学区有要求，先核实划片再推荐。',
  '电话沟通二十分钟，更在意通勤时间。',
  '客户已经卖掉旧房，首付到位，可以加快。',
  '觉得单价偏高，希望看看隔壁小区。',
]

const homeDemand = (at: number): Partial<Demand> => ({
  GMLX: '买二手',
  FWLX: '住宅',
  XLZJ_ZONG: pick(['500-800', '300-500', '200-250', '150-200'], at),
  MJ: pick(['110-130', '90-110', '70-90', '50-70'], at),
  JS: pick(['3居-4居', '2居-3居', '2居-3居', '1居-2居'], at),
  GFMD: pick(['改善', '刚需', '教育', '婚房'], at),
  ZX: '精装',
  CX: '南',
  SQ: pick(homeCommunities, at).SSCQ,
  XQ: pick(homeCommunities, at).LPMC,
  FKFS: '商业贷款',
})
const rentDemand = (at: number): Partial<Demand> => ({
  GMLX: '租赁',
  FWLX: '住宅',
  XLZJ_ZU: pick(['3000-5000', '2000-3000', '5000-8000'], at),
  MJ: pick(['70-90', '1-50', '90-110'], at),
  JS: pick(['2居-3居', '1居-2居', '3居-4居'], at),
  SQ: pick(homeCommunities, at + 3).SSCQ,
  RZSJ: stamp(Date.now() + (10 + at) * DAY).slice(0, 10),
  ZQ: '一年以上',
  QTXQ: '有电梯',
})
const shopDemand = (at: number): Partial<Demand> => ({
  GMLX: '租赁',
  FWLX: '商铺',
  XLZJ_ZU: pick(['10000-20000', '5000-8000', '8000-10000'], at),
  XLDJ: '150-210',
  MJ: '50-100',
  SPLX: '临街店铺',
  SPYT: pick(['餐饮', '零售', '生活服务'], at),
  SQ: '福建省-厦门市-思明区',
})
const newDemand = (at: number): Partial<Demand> => ({
  GMLX: '买新房',
  FWLX: '住宅',
  XLZJ_ZONG: pick(['300-500', '200-250'], at),
  MJ: '90-110',
  JS: '3居-4居',
  SQ: pick(homeCommunities, at + 5).SSCQ,
  GFMD: '刚需',
})
const officeDemand = (): Partial<Demand> => ({
  GMLX: '租赁',
  FWLX: '写字楼',
  XLZJ_ZU: '20000-30000',
  XLDJ: '90-120',
  MJ: '100-300',
  SQ: '福建省-厦门市-思明区',
  FJ: '可注册公司',
  LDXQ: '甲级写字楼',
})
const shopToBuy = (): Partial<Demand> => ({
  GMLX: '买二手',
  FWLX: '商铺',
  XLZJ_ZONG: '300-500',
  MJ: '50-100',
  SQ: '福建省-厦门市-湖里区',
  SPLX: '临街店铺',
})
const demands = [homeDemand, shopDemand, rentDemand, homeDemand, newDemand]
/** The second demand of some customers, by their place in the list. */
const secondDemands: Partial<Record<number, typeof homeDemand>> = {
  1: shopToBuy,
  3: rentDemand,
  5: officeDemand,
  9: rentDemand,
  15: rentDemand,
  21: rentDemand,
  27: newDemand,
}

const agents = staffOf(brokerAgency)
/** The sample leads come from these users. `slice(3)` leaves out the README's three test accounts. */
const strangers = usersWithProfile.slice(3).filter((id) => !agents.includes(id))

/** Latest first. */
export const sampleClients: Client[] = names.map((name, at) => {
  // The agent's test account has the most customers.
  const agent = at % 8 === 7 ? 0 : at % 2 ? agents[1]! : pick(agents, at / 2)
  const created_at = ago(at * 2.3 + 0.4)
  return {
    id: nextClientId(),
    name,
    sex: name.endsWith('先生') ? '男' : '女',
    phone: String(13_800_001_001 + at * 13),
    score: pick([3, 2, 1, 3, 0], at),
    from: pick(['人际开发-老客户', '实体开发-店面接待', '人际开发-转介绍', '网络端口-其他网络'], at),
    group: pick(['优质客户', '一般客户', '一般客户', '优质客户', '其他客户'], at),
    DKQK: pick(['无贷款', '本市有'], at),
    demand: [pick(demands, at), secondDemands[at]].flatMap((wish) => (wish ? makeDemand(wish(at)) : [])),
    with_user: agent,
    agency: brokerAgency.id,
    notes:
      agent && at % 5 !== 1
        ? [0, 1].slice(at % 2).map((n) => makeNote(agent, pick(noteTexts, at + n), ago(at * 2 + 0.3 - n * 0.2)))
        : [],
    status: agent ? customerStatus.kept : customerStatus.inPool,
    created_at,
    touched_at: ago(at * 1.9 + 0.2),
  }
})

const { onShelf, offShelf, sold, deleted } = listingStatus
const homes = rooms.filter((room) => room.with_mechanism && room.LRLX === '住宅' && rowOf(room).status === onShelf)

const premises = rooms.filter(
  (room, at) => room.with_mechanism && room.business && rowOf(room).status === onShelf && at % 2,
)

/** The time of a sample viewing: about `days` days ago, but after the customer and the listing were entered. */
function shownAt(client: Client, room: Room, days: number): Pick<Watch, 'DKRQ' | 'created_at'> {
  const created_at = client.created_at > room.created_at ? client.created_at : room.created_at
  const age = dayjs().diff(created_at, 'day', true)
  const time = dayjs(ago(days < age ? days : age * (0.2 + (days % 0.7))))
  const byDay = time.hour(9 + (time.hour() % 9)).minute(time.minute() < 30 ? 0 : 30)
  const shown = byDay.isAfter(created_at) && byDay.isBefore(dayjs()) ? byDay : time
  return { DKRQ: shown.format('YYYY-MM-DD HH:mm'), created_at: stamp(shown.valueOf()) }
}

export const sampleViewings: Watch[] = [...homes, ...premises].flatMap((room, at) =>
  Array.from({ length: room === showcase ? 18 : 1 + ((at + 2) % 3) }, (_, n): Watch => {
    const client = pick(
      sampleClients.filter(({ with_user }) => with_user),
      at * 3 + n * 7,
    )
    const planned = at === 0 && n === 0
    const row = rowOf(room)
    const hidden = (at + n) % 5 === 4
    return {
      id: nextWatchId(),
      client: client.id,
      by: client.with_user,
      row: row.id,
      ...shownAt(client, room, at * 0.7 + n * 3 + 0.5),
      ...(planned && { DKRQ: dayjs().add(1, 'day').format('YYYY-MM-DD 15:00'), created_at: ago(0.01) }),
      DKLX: '看房',
      DKFY: [row.id],
      DKHX: JSON.stringify(planned ? [] : ['本房']),
      DKFK: planned ? '' : JSON.stringify([pick(['有意向', '再考虑', '不满意'], at + n)]),
      BMYYY: !planned && (at + n) % 3 === 2 ? '价格-价格太高' : '',
      DWZS: planned ? '' : hidden ? '否' : '是',
      describe: planned ? '' : textsFor(room).impression(),
      address: '安居置业湖滨店',
      lng: 118.0972,
      lat: 24.4751,
      ...(!planned && { status: hidden ? feedbackStatus.hidden : feedbackStatus.shown }),
    }
  }),
)

/** One customer has more viewings than fit on a page. */
const restless = sampleClients[3]!
for (let count = sampleViewings.filter(({ client }) => client === restless.id).length; count < 13; count++) {
  const room = pick(homes, count * 2)
  const { id: row } = rowOf(room)
  sampleViewings.push({
    ...sampleViewings.find(({ DKFK }) => !DKFK)!,
    id: nextWatchId(),
    client: restless.id,
    by: restless.with_user,
    row,
    DKFY: [row],
    ...shownAt(restless, room, 2 + count * 0.35),
  })
}
latestFirst(sampleViewings)

const agentHasOffered = (room: Room) =>
  rowOf(room).keeper === agents[1] && [onShelf, offShelf, sold].some((one) => one === rowOf(room).status)

/** The latest lead of each listing comes first. */
export const sampleLeads: StoredLead[] = [
  ...new Set([...homes.slice(0, 24), ...rooms.filter(agentHasOffered)]),
].flatMap((room, at) =>
  [0, 1, 2].slice(at % 3).map((n) => ({
    id: nextActionId(),
    by: pick(strangers, at * 4 + n * 3 + 2),
    room: room.id,
    action: pick<LeadAction>(['collect', 'view', 'zixun', 'zhuanfa', 'like'], at + n),
    status: (at + n) % 5 === 4 ? leadStatus.contacted : leadStatus.waiting,
    created_at: agoWithin(room, at * 0.7 + n * 0.4 + 0.1),
  })),
)

export const contractPaper = 'seed/租房合同要点十二条.pdf'

const contractOf = (status: number, at: number): Contract['status'] =>
  status === deleted ? contractStatus.void : at % 3 === 2 ? contractStatus.signed : contractStatus.closed
export const sampleDeals: Deal[] = rows
  .filter(({ room, agency, status }) => room && agency && (status === sold || status === deleted))
  .map(({ id, room, keeper, status }, at) => {
    const sale = room!.JYLX === '出售'
    const total = Number(room!.SJ ?? room!.business?.business_info.SJ_price ?? 0)
    const rent = Number(room!.ZJ ?? room!.business?.business_info.ZJ_price ?? 0)
    const area = Number(room!.MJ ?? room!.business?.business_info.MJ ?? 0)
    // Half of the contracts are recent, so that the current month has some.
    const signed = agoWithin(room!, at % 2 ? at * 0.3 : at * 6)
    const client = pick(sampleClients, at + 2)
    const commission = Math.round(sale ? total * 150 : rent)
    return {
      id: nextDealId(),
      by: keeper || pick(agents, at),
      agency: brokerAgency.id,
      row: id,
      client: client.id,
      status: contractOf(status, at),
      type_flag: sale ? dealType.sale : dealType.rent,
      room_name: room!.name,
      buy_user: client.name,
      CJRQ: signed.slice(0, 10),
      CJSJ: signed.slice(0, 10),
      CJZJ: sale ? total : rent,
      CJDJ: sale ? Number((total / area).toFixed(2)) : 0,
      ZJ: rent,
      ZQ: JSON.stringify(sale ? [] : [signed.slice(0, 10), stamp(Date.parse(signed) + 365 * DAY).slice(0, 10)]),
      FWF: Math.round(commission * 0.2),
      real_service_fee: Math.round(commission * 0.2),
      sell_user: room!.YZXM ?? room!.business?.business_info.XM,
      YJZE: commission,
      real_kickback: at % 5 === 0 ? 0 : commission,
      area,
      HTFJ: [contractPaper],
      created_at: signed,
    }
  })

/** The brokers' daily business: requests that wait for a decision, contracts, and projects not yet submitted. */
import dayjs from 'dayjs'
import { areaOf, isHome, priceOf } from '../../src/model/houseFacts'
import { ownerOf } from '../../src/model/listingWork'
import { addDeal, deals, findClient } from '../data/customers'
import { contractPaper } from './customerSamples'
import { people, type User } from '../data/people'
import { addEstate, estates } from '../data/projects'
import { residential } from './projectSamples'
import { enterRoom, rooms, rows } from '../data/rooms'
import type { Room, Row } from '../data/roomTypes'
import { ago, pick, stamp, uuidOf } from '../data/seed'
import { brokers, builders, staffOf } from './cast'

const [reader, agent, head] = people as [User, User, User]
const [, , manager, partner, colleague] = staffOf(brokers) as [number, number, number, number, number]

const like = (wanted: (room: Room) => boolean) => rooms.filter((room) => room.with_mechanism && wanted(room))
const models = {
  sale: like((room) => isHome(room) && room.JYLX === '出售' && Number(room.MJ) > 70 && Number(room.MJ) < 150),
  rent: like((room) => isHome(room) && room.JYLX === '出租'),
  shop: like((room) => room.LRLX === '商铺' && room.JYLX === '出租'),
}
type Kind = keyof typeof models

/** Moves a list's newest record to where its date belongs. The first keeps its place, whatever its date. */
function backdate<T extends { created_at: string }>(list: T[], created_at: string) {
  const record = Object.assign(list.shift()!, { created_at })
  const older = list.findIndex((other, at) => at > 0 && other.created_at < created_at)
  list.splice(older < 0 ? list.length : older, 0, record)
}

let made = 0
/** One more listing like one of those that there are. */
function listing(kind: Kind, name: string, by: number, days: number): Row {
  const row = enterRoom({ ...pick(models[kind], 3 + made++ * 7), name }, { id: by }, by === reader.id ? 0 : brokers.id)
  row.room!.hots = 30 + ((made * 73) % 400)
  backdate(rooms, ago(days))
  backdate(rows, ago(days))
  return row
}

// Requests

const requests: [Kind, string, by: number, claim?: true][] = [
  ['sale', '中庭楼王 前后无遮挡', agent.id],
  ['rent', '整租 月底可入住', agent.id, true],
  ['shop', '写字楼底商 适合咖啡店', agent.id],
  ['sale', '业主急售 可配合过户', agent.id, true],
  ['sale', '东边套 客厅带大阳台', partner],
  ['rent', '房东直签 长租优先', colleague, true],
  ['sale', '花园洋房 人车分流', colleague],
]
requests.forEach(([kind, name, by, claim], at) => {
  listing(kind, name, by, 6.2 + at * 1.3).before_status = claim ? 2 : 0
})

// The agent wants to sell one of the builders' projects as well.
const wanted = rows.findLast(({ project, agency }) => project && agency === builders.id)!
const id = 59_001
rows.push({
  ...wanted,
  id,
  uuid: uuidOf('row', id),
  status: 1,
  before_status: 0,
  keeper: agent.id,
  agency: brokers.id,
  created_at: ago(7),
})

// Contracts

const buyers = deals.map(({ client }) => findClient(client)!)
/** A time of the current month, by the share of it that has passed. */
const thisMonth = (share: number) => stamp(Date.now() - dayjs().diff(dayjs().startOf('month')) * (1 - share))

const contracts: [Kind, string, by: number, status: 1 | 2, signed: string][] = [
  ['sale', '湖景高层 全明户型', head.id, 1, thisMonth(0.97)],
  ['rent', '精装整租 步行到地铁', head.id, 1, thisMonth(0.9)],
  ['sale', '满五唯一 近实验小学', agent.id, 1, thisMonth(0.8)],
  ['shop', '社区门口 成熟旺铺', manager, 2, thisMonth(0.7)],
  ['rent', '南向阳台 家电全新', partner, 2, thisMonth(0.6)],
  ['sale', '低密小区 带储藏间', partner, 1, thisMonth(0.45)],
  ['rent', '安静高层 可长租', colleague, 2, thisMonth(0.3)],
  ['sale', '次新电梯房 保养好', manager, 2, thisMonth(0.2)],
  ['rent', '公园旁 采光充足', agent.id, 2, thisMonth(0.1)],
  ['sale', '老城核心 生活便利', head.id, 2, ago(38)],
  ['rent', '海景公寓 拎包入住', head.id, 2, ago(71)],
  ['rent', '自住房出租 爱惜者优先', reader.id, 1, ago(9)],
]
contracts.forEach(([kind, name, by, status, signed], at) => {
  const row = listing(kind, name, by, 100 + at * 3)
  Object.assign(row, { status: 7, before_status: 5 })
  const room = row.room!
  if (!row.agency) Object.assign(room, { YZXM: reader.card_name, YZSJ: reader.phone, WDSF: '业主' })
  const { amount, isSale } = priceOf(room)
  const client = row.agency ? pick(buyers, at) : undefined
  const commission = Math.round(Number(amount) * (isSale ? 150 : 1))
  const day = signed.slice(0, 10)
  addDeal({
    by,
    agency: row.agency,
    row: row.id,
    client: client?.id,
    status,
    type_flag: isSale ? 1 : 2,
    room_name: name,
    buy_user: client?.name ?? '高先生',
    sell_user: ownerOf(room).name,
    CJRQ: day,
    CJSJ: day,
    CJZJ: amount,
    ZJ: isSale ? 0 : amount,
    ZQ: JSON.stringify(isSale ? [] : [day, dayjs(day).add(1, 'year').format('YYYY-MM-DD')]),
    area: areaOf(room),
    YJZE: commission,
    real_kickback: status === 1 ? commission / 2 : commission,
    FWF: Math.round(commission * 0.2),
    real_service_fee: Math.round(commission * 0.2),
    HTFJ: [contractPaper],
  })
  backdate(deals, signed)
})

// Projects

const drafts = [
  ['云栖雅苑', '云栖里', '莲前西路316号', head.id],
  ['海韵华庭', '', '滨湖北路58号', agent.id],
  ['松柏新居', '松柏二期', '仙岳路421号', manager],
] as const
drafts.forEach(([LPMC, LPBC, address, by], at) => {
  const { LRLX, SSCQ, SSSQ, LPFM, XQ_DMZP, KFS, lat, lng, DJ } = pick(residential, at * 2 + 1)
  const values = { LPMC, LPBC, LPDZ: address, XZDZ: address, LRLX, SSCQ, SSSQ, LPFM, XQ_DMZP, KFS, lat, lng, DJ }
  addEstate({ ...values, status: 0 }, by, brokers.id).created_at = ago(1 + at * 2)
  estates.push(estates.shift()!)
})

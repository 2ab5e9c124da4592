/** Sample records for the workbench: requests for approval, contracts, and projects not yet submitted. */
import dayjs from 'dayjs'
import { contractStatus, dealType, type Contract } from '../../src/model/customer'
import { areaOf, priceOf } from '../../src/model/houseFacts'
import { ownerOf } from '../../src/model/listingWork'
import { projectStatus } from '../../src/model/project'
import { listingStatus } from '../../src/model/room'
import { addDeal, deals, findClient, isVoid } from '../data/customers'
import { contractPaper } from './customerSamples'
import { people, type User } from '../data/people'
import { samplePremises, sampleHome, type GivenFields } from './roomSamples'
import { addEstate, estates } from '../data/projects'
import { homeCommunities } from './projectSamples'
import { enterRoom, rooms, rows } from '../data/rooms'
import type { Row } from '../data/roomTypes'
import { ago, pick, stamp, uuidOf } from '../data/seed'
import { brokerAgency, builderAgency, staffOf } from './cast'

const [reader, agent, head] = people as [User, User, User]
const [, , manager, partner, colleague] = staffOf(brokerAgency) as [number, number, number, number, number]

type Kind = 'sale' | 'rent' | 'shop'

/** Changes the date of a list's first record, which was just added, and moves it to just before the first older one. */
function backdate<T extends { created_at: string }>(list: T[], created_at: string) {
  const record = Object.assign(list.shift()!, { created_at })
  const older = list.findIndex((other) => other.created_at < created_at)
  list.splice(older < 0 ? list.length : older, 0, record)
}

let made = 0
/** Adds a listing that isn't in the public lists. */
function listing(kind: Kind, by: number, days: number, fixed: GivenFields = {}): Row {
  const staff = staffOf(brokerAgency)
  let at = 61 + made++ * 5
  while (staff.includes(by) && pick(staff, at + 1) !== by) at++
  const room =
    kind === 'shop' ? samplePremises('商铺', '出租', at) : sampleHome(kind === 'sale' ? '出售' : '出租', at, fixed)
  const row = enterRoom({ ...room }, { id: by }, by === reader.id ? 0 : brokerAgency.id)
  row.room!.hots = 30 + ((made * 73) % 400)
  backdate(rooms, ago(days))
  backdate(rows, ago(days))
  return row
}

// Requests

const requests: [Kind, by: number, claim?: boolean, fixed?: GivenFields][] = [
  ['sale', agent.id, false, { name: '中庭楼王 前后无遮挡', community: '五缘听风', XXDZ: '1-21-2102' }],
  ['rent', agent.id, true, { name: '整租 随时入住' }],
  ['shop', agent.id],
  ['sale', agent.id, true],
  ['sale', partner],
  ['rent', colleague, true],
  ['sale', colleague],
]
requests.forEach(([kind, by, claim, fixed], at) => {
  listing(kind, by, 6.2 + at * 1.3, fixed).before_status = claim ? listingStatus.inPool : listingStatus.toSubmit
})

// The agent also wants to sell one of the builders' projects. The agent's own agency must approve that.
const wanted = rows.findLast(({ project, agency }) => project && agency === builderAgency.id)!
const id = 59_001
rows.push({
  ...wanted,
  id,
  uuid: uuidOf('row', id),
  status: listingStatus.inReview,
  before_status: listingStatus.toSubmit,
  keeper: agent.id,
  agency: brokerAgency.id,
  created_at: ago(7),
})

// Contracts

const buyers = deals.filter((deal) => !isVoid(deal)).map(({ client }) => findClient(client)!)
/** A time in the current month: its start if `share` is 0, and the present moment if `share` is 1. */
const thisMonth = (share: number) => stamp(Date.now() - dayjs().diff(dayjs().startOf('month')) * (1 - share))

const parents = { name: '爸妈的老房子 爱惜者优先', community: '松岭雅居' }
const { signed: SIGNED, closed: CLOSED } = contractStatus
const contracts: [Kind, by: number, status: Contract['status'], signed: string, fixed?: GivenFields][] = [
  ['sale', head.id, SIGNED, thisMonth(0.97), { name: '湖景高层 全明户型', community: '湖滨里', XXDZ: '1-17-1702' }],
  ['rent', head.id, SIGNED, thisMonth(0.9)],
  ['sale', agent.id, SIGNED, thisMonth(0.8)],
  ['shop', manager, CLOSED, thisMonth(0.7)],
  ['rent', partner, CLOSED, thisMonth(0.6)],
  ['sale', partner, SIGNED, thisMonth(0.45)],
  ['rent', colleague, CLOSED, thisMonth(0.3)],
  ['sale', manager, CLOSED, thisMonth(0.2)],
  ['rent', agent.id, CLOSED, thisMonth(0.1)],
  ['sale', head.id, CLOSED, ago(38)],
  ['rent', head.id, CLOSED, ago(71)],
  ['rent', reader.id, SIGNED, ago(9), parents],
]
contracts.forEach(([kind, by, status, signed, fixed], at) => {
  const row = listing(kind, by, 100 + at * 3, fixed)
  Object.assign(row, { status: listingStatus.sold, before_status: listingStatus.onShelf })
  const room = row.room!
  if (!row.agency) Object.assign(room, { YZXM: '陈国平', YZSJ: reader.phone, WDSF: '业主' })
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
    type_flag: isSale ? dealType.sale : dealType.rent,
    room_name: room.name,
    buy_user: client?.name ?? '高先生',
    sell_user: ownerOf(room).name,
    CJRQ: day,
    CJSJ: day,
    CJZJ: amount,
    ZJ: isSale ? 0 : amount,
    ZQ: JSON.stringify(isSale ? [] : [day, dayjs(day).add(1, 'year').format('YYYY-MM-DD')]),
    area: areaOf(room),
    YJZE: commission,
    real_kickback: status === SIGNED ? commission / 2 : commission,
    FWF: Math.round(commission * 0.2),
    real_service_fee: Math.round(commission * 0.2),
    HTFJ: [contractPaper],
  })
  backdate(deals, signed)
})

// Projects

// Name, alias, address, creator, and a community nearby.
const drafts = [
  ['云栖雅苑', '云栖里', '莲前西路316号', head.id, '南山小筑'],
  ['海韵华庭', '', '滨湖北路58号', agent.id, '沧澜湾'],
  ['松柏新居', '松柏二期', '仙岳路421号', manager, '松岭雅居'],
] as const
drafts.forEach(([LPMC, LPBC, address, by, neighbour], at) => {
  const { LRLX, SSCQ, SSSQ, LPFM, XQ_DMZP, KFS, lat, lng, DJ } = homeCommunities.find((one) => one.LPMC === neighbour)!
  const values = { LPMC, LPBC, LPDZ: address, XZDZ: address, LRLX, SSCQ, SSSQ, LPFM, XQ_DMZP, KFS, lat, lng, DJ }
  addEstate({ ...values, status: projectStatus.draft }, by, brokerAgency.id).created_at = ago(1 + at * 2)
  estates.push(estates.shift()!)
})

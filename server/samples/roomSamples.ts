/** The listings that the back end starts with, and their entries in the sales centre. */
import type { ListingStatus, Trade } from '../../src/model/room'
import { membersOf } from '../data/agencies'
import { brokers, residents, staffOf } from './cast'
import { homePlan, premisesPlan } from './floorPlans'
import { identityCard, sheet } from './papers'
import { people } from '../data/people'
import { estates } from '../data/projects'
import type { Estate } from '../data/projectTypes'
import { commercial, residential, soldByBrokers } from './projectSamples'
import { ago, agoWithin, DAY, latestFirst, pick, uuidOf } from '../data/seed'
import { JOINT, makeRow, nextRoomId, type Room, type Row } from '../data/roomTypes'

const pictures = (names: string[], at: number) => names.map((name, n) => `seed/${name}-${(at + n) % 9}.svg`).join(JOINT)

const homesForSale = `
南北通透 满五唯一|业主自荐 采光好|精装三房拎包入住|次新高层 客厅看海|低楼层带小院|双阳台 主卧朝南|地铁口五百米 随时可看|满两年 税费低
户型方正 没有浪费面积|电梯中层 不临街|带产权车位一起卖|二楼老人房 出门就是公园|学区名额未使用|一梯两户 视野开阔|业主自住 保养如新|顶楼带露台 已做防水
换房诚心卖 价格可谈|小两房 首付压力小|全屋中央空调 带新风|边套三面采光|厨房带生活阳台|楼龄新 物业负责|客厅开间四米二|复式挑高 采光一流
海景阳台 傍晚最美|毛坯交付 按自己想法装|一楼入户花园|两房改三房 不动承重墙|钥匙在店 十分钟到|安静内侧楼栋 睡得踏实`
const homesToLet = `
近地铁 拎包入住|押一付一 可月付|整租两房 家电齐全|独立阳台 晾晒方便|主卧带独卫 安静好邻居|可养猫 提前说一声|新装一室 采光好|下楼就是菜市场
步行十二分钟到软件园|三房适合一家人|价格实在 租期可谈|朝南书房 适合居家办公|高楼层 安静不临街|密码锁 随时看房|家具可按需增减|复式公寓 层高四米八
学校旁 陪读方便|车位可以一起租|冰箱洗衣机全新|两室一厅 可合租|老小区 烟火气足|朝南大窗 看得见树`
const shops = `
临街店铺 可明火餐饮|十字路口转角铺|小区出入口 人流稳定|带租约出售 月月有收益|小面积 总价低|门面宽六米 展示好|一拖二 带阁楼|接手即可营业
可做早餐奶茶|隔壁是生鲜超市|空铺免租一个月|老铺转租 无转让费`
const offices = `
整层精装 可注册公司|带家具 含两间会议室|电梯口 形象好|小面积工作室 三十人以内|开间方正 得房率高|海景会客室|可分割 灵活组合|地铁直达 通勤方便
首月免租 手续简单|带露台茶水间|独立门厅 有停车位`
const titles = (text: string) => text.trim().split(/[|\n]/)

const homeLayouts: [string, number][] = [
  ['3室2厅2卫', 118.6],
  ['2室2厅1卫', 89],
  ['3室2厅1卫', 96.3],
  ['4室2厅2卫', 142],
  ['2室1厅1卫', 78.5],
  ['1室1厅1卫', 46.2],
  ['3室2厅2卫', 127],
  ['2室2厅1卫', 83.4],
  ['5室2厅3卫', 188],
  ['3室1厅1卫', 88.8],
  ['4室2厅2卫', 136.5],
]
const rentLayouts: [string, number][] = [
  ['1室1厅1卫', 42],
  ['2室1厅1卫', 68],
  ['2室2厅1卫', 85],
  ['1室0厅1卫', 28.5],
  ['3室2厅1卫', 98],
  ['3室2厅2卫', 116],
]
const saleTags = [
  '满五年、地铁房、学区房、有电梯',
  '满两年、景观房',
  '学区房、精装修、满五年',
  '景观房、有电梯、市中心',
  '不限购',
  '满五年、有电梯',
  '地铁房、精装修',
  '豪装房、临CBD',
]
const rentTags = ['地铁房、精装修', '有电梯、精装修', '学区房、有电梯', '市中心', '景观房、有电梯']
const fitOuts = ['精装修', '简装装修', '豪华装修', '精装修', '毛坯']
const towards = ['南', '东南', '南', '西南', '东', '北', '南', '西', '南', '东北', '西北']
const owners = '陈国华 林美华 黄志强 张雅琴 王建国 李淑贞 吴文斌 蔡丽珠 郑金水 许燕玲 叶伟民 洪秀英'.split(' ')
const indoor = ['living1', 'living2', 'bedroom1', 'living3', 'kitchen', 'bedroom2', 'dining']
const outdoor = ['tower1', 'river2', 'park', 'tower2', 'river4', 'tower3']

const owner = (at: number) => ({ name: pick(owners, at), phone: String(13_800_002_001 + at * 7) })
const papersOf = (name: string) => ({
  YZSFZ: identityCard(`owner-${owners.indexOf(name)}`, { 姓名: name, 住址: '福建省厦门市' }),
  WYDZ: sheet(`deed-${owners.indexOf(name)}`, '不动产权证书', {
    权利人: name,
    坐落: '福建省厦门市',
    共有情况: '单独所有',
  }),
})
const contact = (at: number) =>
  JSON.stringify([{ name: pick(owners, at + 5), phone: String(13_800_003_001 + at), relationship: '家人' }])

/** An address of which only the floor is telling. */
const doorOf = (at: number, floors: number) => {
  const floor = 1 + ((at * 7) % Math.max(1, floors))
  return `${1 + (at % 3)}-${floor}-${floor}0${1 + (at % 4)}`
}

/** A title that counts the rooms decides on the layout. */
function layoutFor(name: string, layouts: [string, number][], at: number) {
  const count = ['一室', '两房|两室', '三房'].findIndex((words) => new RegExp(words).test(name)) + 1
  return pick(count ? layouts.filter(([layout]) => layout.startsWith(`${count}室`)) : layouts, at)
}

/** Small flats cost more a m². */
const monthly = (area: number, price: number) => Math.round(((area + 15) * price) / 90_000) * 100

type Sample = Omit<Partial<Room>, 'room'> & Pick<Room, 'LRLX' | 'JYLX' | 'name'>

/** The brokers' agents take turns; every ninth listing is an owner's own. */
function sample(community: Estate, values: Sample): Room {
  const id = nextRoomId()
  const at = id - 30_001
  const byOwner = at % 9 === 8
  // Kinds are mixed over the last three months, most of them lately.
  const days = ((at * 37) % 120) ** 2 / 150
  return {
    id,
    uuid: uuidOf('room', id),
    with_room: community.id,
    with_building: 1 + (at % community.building.length),
    // The first of them belongs to the account for trying the app as a reader.
    with_user: byOwner ? (at === 8 ? residents[0]! : pick(residents, at * 3 + 5)) : pick(staffOf(brokers), at + 1),
    with_mechanism: byOwner ? 0 : brokers.id,
    YFYM: `35020${id}`,
    ZLYJ: 50,
    hots: 40 + ((at * 89 + 328) % 560),
    like_count: (at * 11 + 42) % 80,
    collection_number: (at * 23 + 86) % 120,
    share_count: (at * 5 + 19) % 40,
    WTLY: pick(['老客户', '转介绍', '店面接待', '社区开发'], at),
    KFSJ: pick(['提前预约随时可看', '下班后可看', '只周末可看'], at),
    FWXZ: pick(['空置', '自住', '出租中'], at),
    WDSF: byOwner ? '业主' : '机构',
    notes: [],
    // The newest still count as new, but have been there long enough to have had viewings.
    created_at: ago(days < 2 ? 1.6 + days / 5 : days),
    ...values,
  }
}

function home(JYLX: Trade, name: string, at: number): Room {
  const community = pick(residential, at)
  const sale = JYLX === '出售'
  const [HX, MJ] = layoutFor(name, sale ? homeLayouts : rentLayouts, at)
  const price = Number(community.DJ)
  const floors = Number(community.building[0]?.LCDS ?? 18)
  const SNT = pictures([pick(indoor, at), 'bedroom1', 'kitchen', 'living2'], at)
  const { name: YZXM, phone: YZSJ } = owner(at + (sale ? 0 : 60))
  return sample(community, {
    LRLX: '住宅',
    JYLX,
    name: at % 3 ? name : `${community.LPMC} ${name}`,
    SJ: sale ? Math.round((MJ * price * (1 + ((at * 3) % 9) / 100)) / 10_000) : undefined,
    ZJ: sale ? undefined : monthly(MJ, price),
    MJ,
    HX,
    CX: pick(towards, at),
    // A home to let is furnished.
    ZX: pick(sale ? fitOuts : fitOuts.slice(0, -1), at),
    ZLC: floors,
    XXDZ: doorOf(at, floors),
    BQ: pick(sale ? saleTags : rentTags, at),
    cover: SNT.split(JOINT)[0],
    SNT,
    SWT: pictures([pick(outdoor, at), 'park'], at),
    HXT: homePlan(HX, MJ),
    YZXM,
    YZSJ,
    QTLXR: contact(at),
    ...(!sale && { KFSJ: at % 3 ? ago(-pick([4, 11, 25, 45], at)).slice(0, 10) : '随时入住' }),
    ...papersOf(YZXM),
    info: sale
      ? {
          SFYY: pick(['更新换房', '孩子就学', '处置资产', '换工作地'], at),
          QWCSZQ: pick(['3个月', '6个月', '2个月'], at),
          HKQK: pick(['有户口，可迁出', '无户口，可迁出'], at),
          DYQK: at % 4 ? '无' : '有',
          SFSHKQ: '随时可签',
          CQSFGY: at % 3 ? '非共有产权' : '共有产权',
          SFWY: at % 2 ? '不唯一' : '唯一',
          FWYT: '普通住宅',
          JYQS: '商品房',
          ZXQK: pick(fitOuts, at),
          YWCW: at % 3 ? '无车位' : '有车位',
          XQME: at % 2 ? '无学区名额' : '有学区名额',
          TNMJ: Number((MJ * 0.78).toFixed(1)),
          SFMN: `房本日期${2012 + (at % 11)}-0${1 + (at % 9)}-16`,
          FKFS: pick(['商业贷款', '组合贷款', '全款'], at),
        }
      : undefined,
    rent: sale
      ? undefined
      : {
          CZYY: pick(['房子闲置', '回收资金'], at),
          ZQYQ: pick(['1年以内', '2年以内', '无要求', '短租（4-6个月）', '短租（1-3个月）'], at),
          FWYT: name.includes('公寓') || MJ < 30 ? '公寓' : '普通住宅',
          ZLYQ: at % 5 === 4 ? '合租' : '整租',
          ZKYQ: pick(['无要求', '一家人', '上班族', '不养宠物'], at),
          FKFS: pick(['押一付一', '押一付三', '半年付'], at),
          YJ: monthly(MJ, price),
          YZDJ: monthly(MJ, price) - 200,
          FWSS: '宽带、天然气',
          JJ: pick(['双人床、衣柜、桌椅、沙发', '床、衣柜、桌椅'], at),
          JD: pick(['冰箱、洗衣机、空调、热水器、油烟机', '空调、热水器、洗衣机'], at),
          YWCW: at % 3 ? '无车位' : '有车位',
        },
  })
}

function business(LRLX: '商铺' | '写字楼', JYLX: Trade, name: string, at: number): Room {
  const community = pick(
    commercial.filter((one) => one.LRLX === LRLX),
    at,
  )
  const shop = LRLX === '商铺'
  const sale = JYLX === '出售'
  const MJ = shop ? 28 + ((at * 29 + 58) % 130) : 90 + ((at * 83) % 620)
  const price = Number(community.DJ)
  const floors = Number(community.building[0]?.LCDS ?? 3)
  const { name: XM, phone: SJ } = owner(at + 80)
  const views = shop ? ['street', 'dining'] : ['office', 'office2']
  const SNT = pictures([...(at % 3 === 2 ? views.toReversed() : views), 'desk'], at)
  const total = Math.round((MJ * price) / 10_000)
  const rent = Math.round((MJ * price) / (shop ? 45_000 : 55_000)) * 100
  const tags = shop
    ? pick(['临街、可餐饮', '社区底商', '商业街店铺、免租'], at)
    : pick(['纯写字楼、可注册', '临CBD、有电梯', '商务公寓、精装修'], at)
  const info = {
    SJ_price: sale ? total : undefined,
    ZJ_price: sale ? undefined : rent,
    DJ_price: Number(((sale ? total * 10_000 : rent) / MJ).toFixed(2)),
    MJ,
    XM,
    SJ,
    ZJ: `0592-52${String(10_000 + at * 97).slice(-5)}`,
    QTYZ: contact(at),
    ...papersOf(XM),
    XXDZ: doorOf(at, floors),
    ZLC: floors,
    BQ: tags,
    YT: shop
      ? pick(
          ['餐饮、零售', '生活服务、美容美发', '零售', '儿童亲子、休闲娱乐', '零售、批发', '汽车服务', '宾馆住宿'],
          at,
        )
      : undefined,
    HY: shop ? '零售服务' : '商务办公',
    GG: shop ? '面宽6米，进深12米' : undefined,
    ZXQK: pick(fitOuts, at),
    WYZT: shop ? pick(['临街店铺', '社区底商', '综合商业体', '档口摊位'], at) : '写字楼',
    XYZLSJ: pick(['无租约', '有租约，带租约转让', '有租约，清退后转让'], at),
    TCWLX: pick(['车位可租', '免费使用', '无车位'], at),
    JJQK: pick(['包含', '不包含', '待确定'], at),
    CX: pick(towards, at),
    CQJG: sale ? pick(['二手独有', '二手法人独有', '一手', '二手共有'], at) : undefined,
    DYQK: sale ? (at % 4 === 2 ? '有' : '无') : undefined,
    FBDJRQ: sale ? ago(400 + at * 310).slice(0, 10) : undefined,
    QSPRQ: sale ? ago(430 + at * 310).slice(0, 10) : undefined,
    KFZCGS: at % 4 === 3 ? '1' : '0',
    GJSL: shop ? undefined : String(at % 5),
    LBJSL: shop ? undefined : String(at % 3),
    HYSSL: shop ? undefined : String(at % 2),
    SNT,
    SWT: pictures(['tower2', 'street'], at),
    HXT: premisesPlan(shop, MJ),
  }
  return sample(community, {
    LRLX,
    JYLX,
    name: at % 3 ? name : `${community.LPMC} ${name}`,
    cover: SNT.split(JOINT)[0],
    BQ: tags,
    business: {
      business_info: info,
      ...(!sale && {
        business_rent: {
          QZSJ: ago(-7 - at).slice(0, 10),
          YJ: rent * 2,
          JZPL: 3,
          ZRFQK: '业主直租，无转让费',
          ZDZQ: 12,
          ZCZQ: 60,
          ZXMZQ: '30',
        },
      }),
    },
  })
}

/** `count` listings of one kind, going through its titles. */
const series = (count: number, text: string, make: (name: string, at: number) => Room) => {
  const names = titles(text)
  return Array.from({ length: count }, (_, at) => make(pick(names, at), at))
}

/** A home for sale that is no ordinary flat. */
function unusual(name: string, FWYT: string, [HX, MJ]: [string, number], at: number): Room {
  const flat = home('出售', name, at)
  const SJ = Math.round((flat.SJ! / flat.MJ!) * MJ)
  const info = { ...flat.info, FWYT, TNMJ: Math.round(MJ * 0.8) }
  // A parking space has no rooms to show.
  const views = FWYT === '车库' && { cover: pictures(['street'], at), SNT: pictures(['street', 'estate'], at) }
  return { ...flat, ...views, HX, MJ, SJ, HXT: homePlan(HX, MJ), created_at: ago(2 + at * 3), info }
}

/** Every seventh has lately had its price cut. */
function forSale(name: string, at: number): Room {
  const room = home('出售', name, at)
  return at % 7 === 3 ? { ...room, cut_at: agoWithin(room, 1 + (at % 9)) } : room
}

const ordinary: Room[] = [
  ...series(48, homesForSale, forSale),
  ...series(30, homesToLet, (name, at) => home('出租', name, at)),
  ...series(9, shops, (name, at) => business('商铺', '出售', name, at)),
  ...series(13, shops, (name, at) => business('商铺', '出租', name, at + 3)),
  ...series(8, offices, (name, at) => business('写字楼', '出售', name, at)),
  ...series(12, offices, (name, at) => business('写字楼', '出租', name, at + 2)),
]
export const sampleRooms: Room[] = [
  ...ordinary,
  unusual('联排别墅 前后带花园', '别墅', ['5室3厅4卫', 268], 1),
  unusual('叠拼别墅 三层带地下室', '别墅', ['6室3厅5卫', 326], 4),
  unusual('临湖独栋 三代同住', '别墅', ['7室3厅7卫', 512], 7),
  unusual('挑高小户 可住可办公', '商住两用', ['1室1厅1卫', 52], 2),
  unusual('地铁上盖 可注册工作室', '商住两用', ['2室1厅1卫', 67], 5),
  unusual('地下产权车位 近电梯口', '车库', ['1室0厅0卫', 13.5], 8),
]

// The reader's account owns the agent's first listing, and has a home of its own that awaits the shelf.
const reader = people[0]!
const readerName = reader.card_name || reader.nickname
const readerAsOwner = { YZXM: readerName, YZSJ: reader.phone, ...papersOf(readerName) }
export const showcase = Object.assign(ordinary[0]!, readerAsOwner)
const unpaid: Room = {
  ...home('出售', '业主直售 南向两房 近公园', 13),
  ...readerAsOwner,
  with_user: reader.id,
  with_mechanism: 0,
  WDSF: '业主',
  created_at: ago(30),
}
sampleRooms.push(unpaid)

const noteTexts = [
  '业主同意周末带看，钥匙放在店里。',
  '已和业主核实价格，可小幅商量。',
  '重新拍了客厅和阳台，照片已更新。',
  '上午带看一组客户，觉得采光不错。',
]
sampleRooms.forEach((room, at) => {
  if (!room.with_mechanism || at % 2) return
  const age = Math.min(12, (Date.now() - Date.parse(room.created_at)) / DAY)
  room.notes = [0, 1]
    .slice(at % 4 ? 1 : 0)
    .map((n) => ({ by: room.with_user, created_at: ago(age * (0.8 - n * 0.5)), info: pick(noteTexts, at + n) }))
})

/** Most are on shelf; the others show every other state, and the pool that any agent may take from. */
const states: (ListingStatus | 'pool')[] = [5, 5, 4, 5, 5, 1, 5, 5, 5, 6, 5, 5, 7, 5, 5, 'pool', 5, 5, 0, 5, 5, 5, 5, 8]

/** By their place: with these the agent's account, too, has a listing in every state. */
const singleStates: Partial<Record<number, ListingStatus>> = { 18: 4, 42: 6, 66: 1, [sampleRooms.indexOf(unpaid)]: 4 }
/** Who keeps the new homes that the brokers sell: the agent, nobody yet, the head. */
const projectKeepers = [people[1]!.id, 0, people[2]!.id]

/** Latest first. */
export const sampleRows: Row[] = latestFirst([
  ...sampleRooms.map((room, at) => {
    const state = singleStates[at] ?? (room.with_mechanism && at < ordinary.length ? pick(states, at) : 5)
    const keeper = state === 'pool' ? 0 : room.with_user
    return makeRow({
      status: state === 'pool' ? 0 : state,
      before_status: state === 5 ? 4 : 0,
      room,
      keeper,
      agency: room.with_mechanism,
      economic_man: membersOf({ id: room.with_mechanism })
        .filter(({ uid }) => uid === keeper)
        .map(({ uuid }) => uuid),
      created_at: room.created_at,
    })
  }),
  ...estates
    .filter(({ fresh, status }) => fresh && status === 2)
    .map((project) => {
      const resold = soldByBrokers.indexOf(project.LPMC)
      const keeper = projectKeepers[resold] ?? project.with_user
      return makeRow({
        status: keeper ? 5 : 0,
        before_status: 4,
        project,
        keeper,
        agency: project.with_mechanism,
        created_at: resold < 0 ? project.created_at : ago(4.5 + resold),
      })
    }),
])
latestFirst(sampleRooms)

// It leads the lists, where those who try the app find it, but has been on offer long enough for its many viewings.
for (const record of [showcase, sampleRows.find(({ room }) => room === showcase)!]) record.created_at = ago(56)

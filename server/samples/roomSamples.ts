/** Sample listings, and the entries (`Row`) that offer listings and projects. */
import { projectStatus } from '../../src/model/project'
import { listingStatus, type ListingStatus, type Trade } from '../../src/model/room'
import { membersOf } from '../data/agencies'
import { brokerAgency, staffOf } from './cast'
import { homePlan, premisesPlan } from './floorPlans'
import { textsFor } from './homeTexts'
import { identityCard, samplePaper } from './papers'
import { people, type User } from '../data/people'
import { estates } from '../data/projects'
import type { Estate } from '../data/projectTypes'
import { businessCommunities, homeCommunities, soldByBrokers } from './projectSamples'
import { ago, agoWithin, DAY, latestFirst, pick, uuidOf } from '../data/seed'
import { JOINT, makeRow, nextRoomId, type Room, type Row } from '../data/roomTypes'

/**
 * The number in each file name moves on by one per picture and wraps after 8, so `at` 8 with two
 * names gives `-8` for the first and `-0` for the second.
 */
const pictures = (names: string[], at: number) => names.map((name, n) => `seed/${name}-${(at + n) % 9}.svg`).join(JOINT)

/**
 * Layout and area are kept as pairs, so that a picked area always fits its layout.
 */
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
/**
 * A repeated entry makes that value more frequent: `精装修` takes two of the four places here, and
 * `南` four of the eleven in `towards`.
 */
const fitOuts = ['精装修', '简装装修', '豪华装修', '精装修']
const towards = ['南', '东南', '南', '西南', '东', '北', '南', '西', '南', '东北', '西北']
const surnames = '陈林黄张王李吴蔡郑许叶洪苏谢曾柯杨邱颜罗'
const givenNames =
  '国华 美华 志强 雅琴 建国 淑贞 文斌 丽珠 金水 燕玲 伟民 秀英 明辉 惠珍 志远 月娥 建平 碧云 永福 素芳 天赐 玉兰 清泉'.split(
    ' ',
  )
/**
 * The order matters: `sampleHome` takes the first picture only from the first three entries when a
 * home has a single room.
 */
const indoor = ['living1', 'living2', 'bedroom1', 'living3', 'kitchen', 'bedroom2', 'dining']
const outdoor = ['tower1', 'river2', 'park', 'tower2', 'river4', 'tower3']

/** What can be set for a sample listing. */
export type GivenFields = Pick<
  Partial<Room>,
  'name' | 'HX' | 'MJ' | 'SJ' | 'ZLC' | 'XXDZ' | 'BQ' | 'cover' | 'SNT' | 'HXT' | 'info'
> & {
  /**
   * Compared with `LPMC`. The makers of listings take this field out before they build the room,
   * and a name that they can't find falls back to a picked community.
   */
  community?: string
  FWXZ?: string
}

/** The private owners of sample listings, in the order in which the listings are created. Each entry has the owner's
 *  name and the facts that are set by hand. The listing's other facts are generated. */
const sellers: [name: string, own: GivenFields][] = [
  [
    // The small flat in which the reader has lived for six years.
    '陈一舟',
    {
      community: '莲荷新舍',
      HX: '2室1厅1卫',
      MJ: 63.5,
      FWXZ: '自住',
      info: { SFMN: `房本日期${ago(6.2 * 365).slice(0, 10)}`, SFWY: '唯一', SFYY: '更新换房' },
    },
  ],
  ['戴语嫣', { community: '枋湖新苑', HX: '2室2厅1卫', MJ: 83.4 }],
  ['罗建平', { community: '梧桐里', HX: '2室2厅1卫', MJ: 89 }],
  ['颜如玉', { community: '海棠岸里', HX: '2室1厅1卫', MJ: 78.5 }],
  ['邱国栋', { community: '银湖小镇', HX: '3室2厅1卫', MJ: 96.3 }],
  ['黄志诚', { community: '马銮春晓', HX: '2室2厅1卫', MJ: 85 }],
  ['李牧远', { community: '松岭雅居', HX: '2室1厅1卫', MJ: 68 }],
  ['钟立恒', { community: '翔东里', HX: '2室2厅1卫', MJ: 85 }],
  ['洪世杰', { community: '湖滨商业街', MJ: 28 }],
  ['赖美玲', { community: '银湖集市', MJ: 46 }],
  ['洪世杰', { community: '湖滨商业街', MJ: 52 }],
  ['苏晚晴', { community: '泗水金融港', MJ: 92 }],
  ['洪世杰', { community: '嘉禾云座', MJ: 118 }],
  ['戴语嫣', {}],
]
/** Every ninth listing belongs to a private owner. */
const sellerAt = (place: number) => sellers[(place - 8) / 9]
/**
 * The `!` makes this a precondition: each name in `sellers` must be a `card_name` in `people`, or
 * reading the owner's id fails while the module loads.
 */
const userCalled = (name: string) => people.find(({ card_name }) => card_name === name)!
const reader = userCalled('陈一舟')

/**
 * Shared by all calls of `owner`, so names, phone numbers and papers depend on the order in which
 * listings are made. A listing inserted early changes the generated owners of those after it.
 */
let met = 0
/**
 * Invents a new owner at each call. It also runs for listings of private owners, whose names,
 * phone numbers and papers `sample` later writes over the invented ones.
 */
function owner() {
  const at = met++
  const [surname, given] = [pick([...surnames], at), pick(givenNames, at)]
  const phone = String(13_800_002_001 + at * 7)
  const relative = {
    name: surname + pick(givenNames, at + 8),
    phone: String(13_800_003_001 + at),
    relationship: '家人',
  }
  // The relative has the owner's surname and is stored as JSON text of a list with one entry.
  // `samplePremises` stores the same text under `QTYZ`.
  return { name: surname + given, phone, QTLXR: JSON.stringify([relative]), ...papersOf(surname + given, at) }
}
/**
 * `key` identifies the papers: the counter for invented owners, the user's id for owners with an
 * account.
 */
const papersOf = (name: string, key: number) => ({
  YZSFZ: identityCard(`owner-${key}`, { 姓名: name, 住址: '福建省厦门市' }),
  WYDZ: samplePaper(`deed-${key}`, '不动产权证书', {
    权利人: name,
    坐落: '福建省厦门市',
    共有情况: '单独所有',
  }),
})

/**
 * The result lies between 1 and `floors`. For `at` 3 and 18 floors, (21 + 12) % 18 is 15, which
 * gives floor 16. `Math.max` prevents a remainder by zero.
 */
const floorOf = (at: number, floors: number) => 1 + ((at * 7 + 12) % Math.max(1, floors))

/**
 * The keys include the community's id, so the same door may occur in two communities. Addresses
 * set by hand, such as those of `villa`, aren't recorded here.
 */
const taken = new Set<string>()
/** An address on this floor that no other sample has. */
function doorOn(floor: number, community: Estate, at: number): string {
  // For `at` 5 on floor 16 this gives `3-16-1602`. The first part runs from 1 to 3 and the last
  // digit from 1 to 4.
  const door = `${1 + (at % 3)}-${floor}-${floor}0${1 + (at % 4)}`
  // Trying `at + 1` changes both the first part and the last digit, which repeat together after 12
  // steps. One floor of a community therefore has room for twelve samples, and the recursion
  // relies on a free one being left.
  if (taken.has(`${community.id} ${door}`)) return doorOn(floor, community, at + 1)
  taken.add(`${community.id} ${door}`)
  return door
}

/** Small flats have a higher rent for each m². */
const monthly = (area: number, price: number) => Math.round(((area + 15) * price) / 90_000) * 100

/**
 * `LRLX` and `JYLX` are required because `sample` has no defaults for them.
 */
type Sample = Omit<Partial<Room>, 'room' | 'info'> & Pick<Room, 'LRLX' | 'JYLX' | 'info'>

/**
 * Gives the owner fields of a home for a user with an account. `card_name` must be set, since it
 * goes into the papers too.
 */
const ownedBy = ({ id, card_name, phone }: User) => ({ YZXM: card_name!, YZSJ: phone, ...papersOf(card_name!, id) })

/**
 * The keys must cover each `FWXZ` that reaches `sample`. The lookup there runs even when the
 * caller supplies its own `KFSJ`.
 */
const viewingTimes: Record<string, string[]> = {
  空置: ['提前预约随时可看'],
  自住: ['下班后可看', '只周末可看'],
  出租中: ['有租户需预约'],
}

/** Uses that have separate buildings in a community. */
const apart = (use: unknown) => ['别墅', '商住两用', '车库'].find((one) => one === use)

/**
 * Completes a listing in layers: generated defaults, then the caller's `values`, then the private
 * owner if this place has one, and last the texts, which are made from the finished room.
 */
function sample(community: Estate, values: Sample): Room {
  const id = nextRoomId()
  // The listing's place in the order of creation, unlike the callers' `at`, which restarts in each
  // series. It drives the defaults below: place 5 gives 185 % 120 = 65 and so an age of 65² / 150,
  // about 28 days. Squaring puts more listings at recent dates.
  const at = id - 30_001
  // Only places 8, 17, 26 and so on give a whole index into `sellers`. At other places the index
  // is negative or a fraction, the lookup gives undefined, and the listing goes to the broker
  // agency.
  const [name] = sellerAt(at) ?? []
  const seller = name ? userCalled(name) : undefined
  // The factor 37 gives consecutive listings very different dates, so that a list by date mixes the kinds of listings.
  const days = ((at * 37) % 120) ** 2 / 150
  // Undefined for ordinary homes and for business premises, which then get only buildings without
  // a separate use. A villa or parking space gets only buildings of its own kind.
  const use = apart(values.info?.FWYT)
  const blocks = community.building.filter(({ TJYT }) => apart(TJYT) === use)
  // An owner's only home isn't rented out.
  const FWXZ = String(values.FWXZ ?? pick(['空置', '自住', values.info?.SFWY === '唯一' ? '自住' : '出租中'], at))
  // `values` is spread last so that it wins over the defaults. `with_building` counts from 1 in
  // the community's full list of buildings, not in the filtered `blocks`.
  const room: Room = {
    id,
    uuid: uuidOf('room', id),
    with_room: community.id,
    with_building: 1 + community.building.indexOf(pick(blocks, at)),
    with_user: seller?.id ?? pick(staffOf(brokerAgency), at + 1),
    with_mechanism: seller ? 0 : brokerAgency.id,
    YFYM: `35020${id}`,
    ZLYJ: 50,
    hots: 40 + ((at * 89 + 328) % 560),
    like_count: (at * 11 + 42) % 80,
    collection_number: (at * 23 + 86) % 120,
    share_count: (at * 5 + 19) % 40,
    WTLY: pick(['老客户', '转介绍', '店面接待', '社区开发'], at),
    FWXZ,
    KFSJ: pick(viewingTimes[FWXZ]!, at),
    WDSF: seller ? '业主' : '机构',
    notes: [],
    // The newest listings still count as new, but are old enough to have had viewings.
    created_at: ago(days < 2 ? 1.6 + days / 5 : days),
    ...values,
  }
  // Replaces the invented owner. Business premises keep the owner in `business_info` under `XM`
  // and `SJ`, homes on the room itself.
  if (seller) {
    const { YZXM, YZSJ, ...papers } = ownedBy(seller)
    if (room.business) Object.assign(room.business.business_info, { XM: YZXM, SJ: YZSJ, ...papers })
    else Object.assign(room, { YZXM, YZSJ, ...papers })
  }
  // Every third place has the community's name before the title. `??=` fills only missing values,
  // so the empty `BQ` of a parking space stays empty.
  const { title, tags } = textsFor(room)
  room.name ??= (at % 3 ? '' : `${community.LPMC} `) + title()
  room.BQ ??= tags()
  if (room.business) room.business.business_info.BQ = room.BQ
  return room
}

/** The date of a deed that is `years` old, but not older than the building. */
function deedDate(years: number, { JCND }: Estate) {
  // Both texts begin with the year, so comparing them as strings compares the dates. For a
  // building of 2019, a deed that would fall in 2016 becomes 2020-03-16.
  const [wanted, earliest] = [ago(years * 365), `${Number(JCND) + 1}-03-16`]
  return (wanted > earliest ? wanted : earliest).slice(0, 10)
}

/**
 * Derives the facts of a home from `at`, then spreads `special` over them. `info` is taken out
 * first because it has to be merged into the generated sale facts instead of replacing them; for
 * rentals it isn't used.
 */
export function sampleHome(JYLX: Trade, at: number, { community: name, info, ...special }: GivenFields = {}): Room {
  const community = homeCommunities.find(({ LPMC }) => LPMC === name) ?? pick(homeCommunities, at)
  const sale = JYLX === '出售'
  // Single rooms in shared flats are the rentals with `at` 4, 9, 14 and so on, unless a layout is
  // set by hand. Their area is 16 to 22 m²: `at` 9 gives 18.
  const shared = !sale && at % 5 === 4 && !special.HX
  // A layout set by hand needs its area with it. An empty `HX`, as `parking` passes, counts as
  // unset here, so the calculations below still have a usable layout.
  const [HX, MJ] = special.HX
    ? [special.HX, special.MJ!]
    : shared
      ? (['1室0厅1卫', 16 + (at % 7)] as const)
      : pick(sale ? homeLayouts : rentLayouts, at)
  // `parseInt` stops at the first character that isn't a digit, so `3室2厅2卫` gives 3.
  const rooms = Number.parseInt(HX)
  const price = Number(community.DJ)
  const floors = Number(community.building[0]?.LCDS ?? 18)
  // Only new buildings have homes without any fittings.
  const ZX = pick(sale && Number(community.JCND) > 2017 ? ['毛坯', ...fitOuts] : fitOuts, at)
  // An unfitted home has no furnished rooms to show, so it gets outside views only.
  const inside =
    ZX === '毛坯' ? ['tower1', 'estate'] : [pick(indoor.slice(0, rooms > 1 ? 7 : 3), at), 'bedroom1', 'kitchen']
  const SNT = pictures(rooms > 1 && ZX !== '毛坯' ? [...inside, 'living2'] : inside, at)
  const { name: YZXM, phone: YZSJ, ...papers } = owner()
  // Picked before the listing is built because `FKFS` depends on it: a short let always has
  // `押一付一`.
  const ZQYQ = pick(['1年以内', '2年以内', '无要求', '短租（4-6个月）', '短租（1-3个月）'], at)
  // Every third rental is free now. The others are let, and a negative argument to `ago` gives the
  // future date on which they become available.
  const free = !sale && at % 3 === 0
  // Sale prices count in units of 10,000 and have 0, 3 or 6 % added: 89 m² at 50,000 with `at` 1
  // gives 458.35, rounded to 458. Rents are rounded to hundreds: 42 m² at the same price gives
  // 3,200.
  return sample(community, {
    LRLX: '住宅',
    JYLX,
    SJ: sale ? Math.round((MJ * price * (1 + ((at * 3) % 9) / 100)) / 10_000) : undefined,
    ZJ: sale ? undefined : monthly(MJ, price),
    MJ,
    HX,
    CX: pick(towards, at),
    ZX,
    ZLC: floors,
    XXDZ: special.XXDZ ?? doorOn(floorOf(at, floors), community, at),
    cover: SNT.split(JOINT)[0],
    SNT,
    SWT: pictures([pick(outdoor, at), 'park'], at),
    HXT: homePlan(HX, MJ),
    YZXM,
    YZSJ,
    ...(ZX === '毛坯' && { FWXZ: '空置' }),
    ...(!sale && {
      FWXZ: free ? '空置' : '出租中',
      KFSJ: free ? '随时入住' : ago(-pick([4, 11, 25, 45], at)).slice(0, 10),
    }),
    ...papers,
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
          ZXQK: ZX,
          YWCW: at % 3 ? '无车位' : '有车位',
          XQME: at % 2 ? '无学区名额' : '有学区名额',
          TNMJ: Number((MJ * 0.78).toFixed(1)),
          SFMN: `房本日期${deedDate(pick([6.2, 2.6, 9.4, 5.5, 1.1, 7.7, 3.3], at), community)}`,
          FKFS: pick(['商业贷款', '组合贷款', '全款'], at),
          ...info,
        }
      : undefined,
    rent: sale
      ? undefined
      : {
          CZYY: pick(['房子闲置', '回收资金'], at),
          ZQYQ,
          FWYT: !shared && MJ < 30 ? '公寓' : '普通住宅',
          ZLYQ: shared ? '合租' : '整租',
          ZKYQ: pick(rooms > 1 ? ['无要求', '一家人', '不养宠物'] : ['无要求', '上班族', '不养宠物'], at),
          FKFS: ZQYQ.startsWith('短租') ? '押一付一' : pick(['押一付一', '押一付三', '半年付'], at),
          YJ: monthly(MJ, price),
          YZDJ: monthly(MJ, price) - 200,
          FWSS: '宽带、天然气',
          JJ: pick(['双人床、衣柜、桌椅、沙发', '床、衣柜、桌椅'], at),
          JD: pick(['冰箱、洗衣机、空调、热水器、油烟机', '空调、热水器、洗衣机'], at),
          YWCW: at % 3 ? '无车位' : '有车位',
        },
    ...special,
  })
}

export function samplePremises(
  LRLX: '商铺' | '写字楼',
  JYLX: Trade,
  at: number,
  { community: name, MJ: givenArea }: GivenFields = {},
): Room {
  // Filtered by kind first, so a name that belongs to the other kind of premises isn't found and a
  // community is picked instead.
  const places = businessCommunities.filter((one) => one.LRLX === LRLX)
  const community = places.find(({ LPMC }) => LPMC === name) ?? pick(places, at)
  const shop = LRLX === '商铺'
  const sale = JYLX === '出售'
  // Generated areas run from 28 to 157 m² for shops and from 90 to 709 m² for offices. A shop with
  // `at` 0 has 86 m².
  const MJ = givenArea ?? (shop ? 28 + ((at * 29 + 58) % 130) : 90 + ((at * 83) % 620))
  const price = Number(community.DJ)
  const floors = Number(community.building[0]?.LCDS ?? 3)
  const { name: XM, phone: SJ, QTLXR: QTYZ, ...papers } = owner()
  const [front, inside, last] = shop ? ['street', 'shop', 'shop'] : ['office', 'office2', 'desk']
  // The first picture becomes the cover, so this swap gives every third listing an inside view as
  // its cover.
  const SNT = pictures(at % 3 === 2 ? [inside, front, last] : [front, inside, last], at)
  const total = Math.round((MJ * price) / 10_000)
  // For a shop of 86 m² at 40,000 the sale total is 344 and the rent 7,600, rounded to hundreds.
  // The larger divisor makes offices cheaper to rent for the same value.
  const rent = Math.round((MJ * price) / (shop ? 45_000 : 55_000)) * 100
  // Shops with `at` 3, 7, 11 and so on are on the second floor, the others on the first. An area
  // set by hand keeps the shop on the first.
  const upstairs = shop && at % 4 === 3 && !givenArea
  const width = MJ < 60 ? 4 : 6
  const deed = deedDate(1.1 + at * 0.85, community)
  // Also decides `FWXZ` below: premises without a lease are vacant, the others are let.
  const XYZLSJ = sale ? pick(['无租约', '有租约，带租约转让', '有租约，清退后转让'], at) : '无租约'
  // `DJ_price` is worked out from the rounded amounts so that it agrees with the price shown:
  // 7,600 / 86 gives 88.37. A sale total is first multiplied back by 10,000.
  const info = {
    SJ_price: sale ? total : undefined,
    ZJ_price: sale ? undefined : rent,
    DJ_price: Number(((sale ? total * 10_000 : rent) / MJ).toFixed(2)),
    MJ,
    XM,
    SJ,
    ZJ: `0592-52${String(10_000 + at * 97).slice(-5)}`,
    QTYZ,
    ...papers,
    XXDZ: doorOn(shop ? (upstairs ? 2 : 1) : floorOf(at, floors), community, at),
    ZLC: floors,
    YT: shop
      ? pick(
          MJ < 60
            ? ['餐饮、零售', '生活服务、美容美发', '零售']
            : ['餐饮、零售', '儿童亲子、休闲娱乐', '零售、批发', '生活服务', '餐饮、休闲娱乐'],
          at,
        )
      : undefined,
    HY: shop ? '零售服务' : '商务办公',
    GG: shop ? `面宽${width}米，进深${Math.round(MJ / width)}米` : undefined,
    ZXQK: pick(fitOuts, at),
    WYZT: shop ? (upstairs ? '综合商业体' : MJ < 36 ? '档口摊位' : pick(['临街店铺', '社区底商'], at)) : '写字楼',
    XYZLSJ,
    TCWLX: pick(['车位可租', '免费使用', '无车位'], at),
    JJQK: pick(['包含', '不包含', '待确定'], at),
    CX: pick(towards, at),
    CQJG: sale ? pick(['二手独有', '二手法人独有', '一手', '二手共有'], at) : undefined,
    DYQK: sale ? (at % 4 === 2 ? '有' : '无') : undefined,
    FBDJRQ: sale ? deed : undefined,
    QSPRQ: sale ? deed : undefined,
    KFZCGS: at % 4 === 3 ? '1' : '0',
    // The same numbers as on the floor plan.
    ...(!shop && { GJSL: '2', LBJSL: '1', HYSSL: '1' }),
    SNT,
    SWT: pictures(shop ? ['street', 'tower2'] : ['office2', 'tower2'], at),
    HXT: premisesPlan(shop, MJ),
  }
  // Price, area and address are in `business_info` and not on the room. Only rentals get
  // `business_rent`, with a deposit of two months' rent.
  return sample(community, {
    LRLX,
    JYLX,
    FWXZ: XYZLSJ === '无租约' ? '空置' : '出租中',
    cover: SNT.split(JOINT)[0],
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

/**
 * `FWYT` also makes `sample` choose a building with this use. Sharing the object is possible
 * because `sampleHome` copies `info` into a new one.
 */
const studio = { info: { FWYT: '商住两用', XQME: '无学区名额', SFWY: '不唯一' } }
/**
 * Runs on through all series and must stay equal to the place that `sample` derives from the id.
 * Otherwise facts set by hand would go to a listing with a different owner.
 */
let place = 0
const series = (count: number, make: (at: number, own?: GivenFields) => Room) =>
  Array.from({ length: count }, (_, at) => make(at, sellerAt(place++)?.[1]))

/** A house takes up all floors of its building. */
const villa = (at: number, community: string, name: string, HX: string, MJ: number) =>
  sampleHome('出售', at, {
    community,
    name,
    HX,
    MJ,
    ZLC: 3,
    XXDZ: `${at}-1-101`,
    BQ: '景观房',
    info: { FWYT: '别墅', TNMJ: Math.round(MJ * 0.8) },
  })

/** A parking space. Fields such as the layout, the direction and the floors stay empty. */
function parking(at: number, community: string, name: string): Room {
  // The empty `HXT` replaces the floor plan that `sampleHome` draws from the picked layout.
  const views = { cover: pictures(['estate'], at), SNT: pictures(['estate', 'street'], at), HXT: '' }
  const info = { FWYT: '车库' }
  const space = sampleHome('出售', at, {
    community,
    name,
    HX: '',
    MJ: 13.5,
    SJ: 28,
    BQ: '',
    FWXZ: '空置',
    info,
    ...views,
  })
  // Keeps only the facts that make sense for a parking space. Values such as `TNMJ` were worked
  // out from the picked home layout and are dropped.
  const { SFYY, QWCSZQ, DYQK, SFSHKQ, CQSFGY, SFMN, FKFS } = space.info!
  return Object.assign(space, {
    HX: '',
    CX: '',
    ZX: '',
    XXDZ: '',
    ZLC: '',
    info: { SFYY, QWCSZQ, DYQK, SFSHKQ, CQSFGY, SFMN, FKFS, FWYT: '车库' },
  })
}

function forSale(at: number, own?: GivenFields): Room {
  const room = sampleHome('出售', at, own)
  // Marks the listings with `at` 3, 10, 17 and so on with a `cut_at`, on a copy of the room.
  return at % 7 === 3 ? { ...room, cut_at: agoWithin(room, 1 + (at % 9)) } : room
}

/**
 * These 120 listings must be made first and in this order, since `sellers` expects homes, shops
 * and offices at fixed places. The offsets 9 and 8 let the rentals continue the numbering of the
 * sales, so they don't repeat the same generated areas.
 */
const ordinary: Room[] = [
  ...series(48, forSale),
  ...series(30, (at, own) => sampleHome('出租', at, own)),
  ...series(9, (at, own) => samplePremises('商铺', '出售', at, own)),
  ...series(13, (at, own) => samplePremises('商铺', '出租', at + 9, own)),
  ...series(8, (at, own) => samplePremises('写字楼', '出售', at, own)),
  ...series(12, (at, own) => samplePremises('写字楼', '出租', at + 8, own)),
]
/**
 * These six follow at places 120 to 125. The last entry of `sellers` falls on the parking space at
 * 125; its facts are empty because listings outside `series` don't receive them.
 */
export const sampleRooms: Room[] = [
  ...ordinary,
  villa(1, '听涛苑', '联排别墅 前后带花园', '5室3厅4卫', 268),
  sampleHome('出售', 2, { ...studio, community: '和光公寓', name: '小户型 可住可办公', HX: '1室1厅1卫', MJ: 52 }),
  villa(7, '沧澜湾', '临湾独栋 三代同住', '7室3厅7卫', 512),
  sampleHome('出售', 5, { ...studio, community: '学府青苑', name: '大学旁 可注册工作室', HX: '2室1厅1卫', MJ: 67 }),
  villa(4, '银湖小镇', '叠拼别墅 三层带地下室', '6室3厅5卫', 326),
  parking(8, '江头晴园', '地下产权车位 近电梯口'),
]
/** The listing with the most sample comments and viewings. */
export const showcase = ordinary[0]!
// Its owner has an account, so the agent can write to the owner.
Object.assign(showcase, ownedBy(userCalled('温予安')))

// The reader's parking space isn't on the shelf yet.
const unpaid = parking(13, '莲荷新舍', '业主直售 地下产权车位')
// Place 126 has no entry in `sellers`, so `sample` gave this space to the agency. Owner, user,
// agency and `WDSF` have to change together to make it a private listing.
Object.assign(unpaid, ownedBy(reader), { with_user: reader.id, with_mechanism: 0, WDSF: '业主', created_at: ago(30) })
sampleRooms.push(unpaid)

const noteTexts = [
  '业主同意周末带看，钥匙放在店里。',
  '已和业主核实价格，可小幅商量。',
  '重新拍了一组照片，已经更新。',
  '上午带看一组客户，觉得采光不错。',
]
// Only agency listings at even places get notes: two where the place is divisible by 4, otherwise
// one.
sampleRooms.forEach((room, at) => {
  if (!room.with_mechanism || at % 2) return
  // Notes are dated within the listing's life, counted as 12 days at most. With an age of 10 days
  // they are 8 and 3 days old, so none is older than its listing.
  const age = Math.min(12, (Date.now() - Date.parse(room.created_at)) / DAY)
  room.notes = [0, 1]
    .slice(at % 4 ? 1 : 0)
    .map((n) => ({ by: room.with_user, created_at: ago(age * (0.8 - n * 0.5)), info: pick(noteTexts, at + n) }))
})

const { toSubmit, inReview, toShelve, onShelf, offShelf, sold, deleted } = listingStatus

/**
 * Places in a cycle of 24 listings; the other 17 are on the shelf. `pool` is no listing status: it
 * stands for a listing without a keeper and is translated when the row is made.
 */
const others: Record<number, ListingStatus | 'pool'> = {
  2: toShelve,
  5: inReview,
  9: offShelf,
  12: sold,
  15: 'pool',
  18: toSubmit,
  23: deleted,
}
const states = Array.from({ length: 24 }, (_, at) => others[at] ?? onShelf)

/** Fixed states of some listings, by their place in `sampleRooms`. */
const singleStates: Partial<Record<number, ListingStatus>> = {
  18: toShelve,
  42: offShelf,
  66: inReview,
  [sampleRooms.indexOf(unpaid)]: toShelve,
}
/** The keepers of the projects in `soldByBrokers`, in the same order: 林晓雯, nobody yet, and 周明远. */
const projectKeepers = [people[1]!.id, 0, people[2]!.id]

export const sampleRows: Row[] = latestFirst([
  ...sampleRooms.map((room, at) => {
    // A fixed state wins. Otherwise only agency listings among the ordinary ones follow the cycle,
    // and private and special listings are on the shelf. `at` must still be the order of creation
    // here.
    const state = singleStates[at] ?? (room.with_mechanism && at < ordinary.length ? pick(states, at) : onShelf)
    const keeper = state === 'pool' ? 0 : room.with_user
    // A `pool` listing is stored as `toSubmit` with keeper 0. `economic_man` holds the `uuid` of
    // the agency member who is the keeper.
    return makeRow({
      status: state === 'pool' ? toSubmit : state,
      before_status: state === onShelf ? toShelve : toSubmit,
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
    .filter(({ fresh, status }) => fresh && status === projectStatus.published)
    .map((project) => {
      // Gives -1 for projects that brokers don't sell; `projectKeepers` then has no entry and the
      // project's own user is the keeper. A keeper of 0 passes `??` unchanged, so that project
      // waits as `toSubmit`.
      const resold = soldByBrokers.indexOf(project.LPMC)
      const keeper = projectKeepers[resold] ?? project.with_user
      return makeRow({
        status: keeper ? onShelf : toSubmit,
        before_status: toShelve,
        project,
        keeper,
        agency: project.with_mechanism,
        created_at: resold < 0 ? project.created_at : ago(4.5 + resold),
      })
    }),
])
// Sorts the array itself, as the result isn't used. It has to come after the notes and rows, which
// find their listings by place of creation.
latestFirst(sampleRooms)

// The showcase gets an early date, since it has had many viewings. The date is set after sorting, so that the showcase
// keeps its place in lists with the default order.
for (const record of [showcase, sampleRows.find(({ room }) => room === showcase)!]) record.created_at = ago(56)

/** Sample communities and projects, and questions and reviews about the projects. */
import { projectStatus, type Building, type Facility, type HouseType, type Project } from '../../src/model/project'
import { layoutText } from '../../src/model/houseFacts'
import { brokerAgency, builderAgency, usersWithoutProfile, staffOf } from './cast'
import {
  businessPlaces,
  caretakers,
  communities,
  developers,
  newProjects,
  nextQuestions,
  nextReviews,
  surroundings,
  type NewProject,
  type Place,
} from './estates'
import { homePlan } from './floorPlans'
import { METRO_STATION, placesAround } from '../map/places'
import { ago, DAY, pick, stamp, uuidOf } from '../data/seed'
import {
  nextCommentId,
  nextEstateId,
  nextPartId,
  nextQuestionId,
  type AskedQuestion,
  type Estate,
  type EstateComment,
} from '../data/projectTypes'

/**
 * Compared with `LPMC` in `estate`, so the names must match exactly.
 */
export const soldByBrokers = ['木棉公馆', '天青苑', '西山云起']

const art = (name: string, at: number, form = '') => `seed/${name}-${at}${form}.svg`
/**
 * Shops and offices have a fixed view; other kinds get `home`.
 */
const viewOf = (kind = '住宅', home = 'estate') => ({ 商铺: 'street', 写字楼: 'office2' })[kind] ?? home
const layouts: [hx: string, mj: number, cx: string][] = [
  ['2-1-1', 68, '南'],
  ['3-2-1', 89, '南'],
  ['3-2-2', 108, '南'],
  ['4-2-2', 128, '东南'],
  ['4-2-3', 143, '南'],
]

/**
 * Adds 0 to 4 to the layout's size: project 2 with n 1 gives 128 + 2 = 130. The area range, the
 * house types and the sales figures all call this with the same arguments, which keeps them in
 * agreement.
 */
const sizeOf = (at: number, n: number) => pick(layouts, at + n)[1] + ((at * 3 + n) % 5)

/**
 * Returns the smallest and the largest area. Homes take them from their three types: project 0 has
 * 68, 90 and 110, so the range is 68 to 110. Shops and offices grow with `at`.
 */
function areaRange(at: number, kind: string) {
  if (kind !== '住宅') return kind === '商铺' ? [26 + at, 90 + at] : [80 + at, 640 + at]
  const sizes = [0, 1, 2].map((n) => sizeOf(at, n))
  return [Math.min(...sizes), Math.max(...sizes)]
}

function houseTypes(at: number, price: number, state = '在售'): HouseType[] {
  return [0, 1, 2].map((n) => {
    const [hx, , toward] = pick(layouts, at + n)
    const size = sizeOf(at, n)
    // Price per square metre in 元, total in 万元: 90 at 50,000 make 450.
    const total = Math.round((size * price) / 10_000)
    const plan = homePlan(hx, size)
    // Size, direction and plan are stored under more than one name, so a change to one has to
    // reach its twins. While a project is on sale, its third type is shown as nearly sold out.
    const type = {
      id: nextPartId(),
      HX: layoutText(hx),
      HXMC: hx,
      MJ: size,
      CX: toward,
      HXT: plan,
      HXPMT: plan,
      CKZJ: total,
      XSZT: n === 2 && state === '在售' ? '尾盘' : state,
      YBFSJT: art(`living${1 + n}`, at, 'w'),
      name: `${'ABC'[n]}户型`,
      toward,
      area: size,
      price,
      img: plan,
      updated_at: ago(40 + at),
    }
    return type
  })
}

function buildings(
  at: number,
  { count, floors, year }: Record<'count' | 'floors' | 'year', number>,
  kind = '普通住宅',
  hasLift = floors > 7,
): Building[] {
  // Lists six buildings at most, even for a larger community; the full number is kept in `ZLDS`
  // and `LDSL`.
  return Array.from({ length: Math.min(count, 6) }, (_, n) => {
    // By default a building has a lift from eight floors up. The month in `KPSJ` runs from 1 to 9,
    // so the fixed zero before it is right: year 2015 with `at` 10 gives 2013-02-18. `DYH` and
    // `DY` must stay equal.
    const building = {
      id: nextPartId(),
      LDMC: { 别墅: '别墅区', 商住两用: '商务楼', 车库: '地下车库' }[kind] ?? `${n + 1}号楼`,
      DYH: n % 2 ? 1 : 2,
      LCDS: floors,
      LCDX: 1 + (at % 2),
      SH: 4,
      SFYDT: hasLift ? ('是' as const) : ('否' as const),
      DTS: hasLift ? 2 : 0,
      THBL: hasLift ? '2-4' : '0-2',
      JCND: String(year),
      CQNX: /住宅|别墅|车库/.test(kind) ? '70' : '40',
      TJYT: kind,
      JYQS: '商品房',
      JSLX: floors > 17 ? '塔楼' : '板楼',
      JZJG: '钢筋混泥土结构',
      XWSS: pick(['加油站', '高压电站', '工厂'], at),
      WYLX: { 商业: '临街店铺', 写字楼: '写字楼' }[kind] ?? '其他',
      TSLC: JSON.stringify([{ up: '1', roomNumber: '2' }]),
      KPSJ: `${year - 2}-0${1 + (at % 9)}-18`,
      JFSJ: `${year}-12-30`,
      CS: floors,
      FWYT: kind,
      ZX: pick(['精装修', '毛坯', '精装修', '简装装修', '豪华装修'], at),
      DY: n % 2 ? 1 : 2,
      HS: 4,
    }
    return building
  })
}

/** The nearest facilities, at most two of each kind. Close metro stations go before nearer bus stops. */
function facilities([lat, lng]: Place): Facility[] {
  // Besides places without a distance, this drops those at distance 0, on the very spot of the
  // estate.
  const around = placesAround({ lat, lng }, { radius: 800 }).filter(({ distance }) => distance)
  // Keeps the order of `surroundings`. The sort is stable, so apart from moving metro stations
  // forward it preserves the order from `placesAround`. Stations must be within 600, other places
  // within the search radius of 800.
  return surroundings.flatMap(([type, , codes]) =>
    around
      .filter(({ typecode, distance }) => (typecode === METRO_STATION ? distance < 600 : true) && codes.test(typecode))
      .toSorted((a, b) => Number(b.typecode === METRO_STATION) - Number(a.typecode === METRO_STATION))
      .slice(0, 2)
      .map((one) => ({
        id: nextPartId(),
        type,
        name: one.name,
        XXDZ: one.address,
        lat: Number(one.lat.toFixed(6)),
        lng: Number(one.lng.toFixed(6)),
      })),
  )
}
const hasMetro = (matching: Facility[]) => matching.some(({ name }) => name.includes('地铁'))

/**
 * The parking spaces above ground are the difference of two rounded numbers, so that both parts
 * add up to the total: 643 households give 579 in all, 514 below and 65 above. `RJL` is floor area
 * divided by land area, 3.44 for `at` 0. `XMPT` is JSON text and the pictures are joined by
 * commas, unlike the array in `XQSS`.
 */
const plot = (at: number, buildingCount: number, households: number) => ({
  id: nextPartId(),
  ZDMJ: 18_000 + at * 1_370,
  JJMJ: 62_000 + at * 4_210,
  ZJZMJ: 62_000 + at * 4_210,
  LHL: 30 + (at % 12),
  RJL: Number(((62_000 + at * 4_210) / (18_000 + at * 1_370)).toFixed(2)),
  RCFL: '是',
  SFFB: '是',
  DSCWS: Math.round(households * 0.9) - Math.round(households * 0.8),
  DXCWS: Math.round(households * 0.8),
  GHCW: Math.round(households * 0.9),
  CWPB: '1:0.9',
  WYF: Number((1.8 + (at % 8) * 0.25).toFixed(2)),
  TCFWF: 80,
  KFQY: pick(developers, at),
  WYGS: pick(caretakers, at),
  WYDH: `0592-55${String(10_000 + at * 731).slice(-5)}`,
  LDSL: buildingCount,
  ZHS: households,
  XQSS: ['小区花园', '运动场地', '会所', '儿童游乐'],
  XMPT: JSON.stringify(['会所', '架空层活动区', '社区食堂']),
  XQTD: '人车分流，楼间距宽',
  XGT: [art('estate', at), art(`tower${1 + (at % 3)}`, at)].join(),
  QWT: art('metro', at),
  XCSJT: [art('park', at), art(`river${1 + (at % 4)}`, at)].join(),
  LDFBT: art('estate', at + 3),
})

/**
 * A function rather than a constant, so that each estate's record gets its own id.
 */
const utilities = () => ({
  id: nextPartId(),
  YDLX: '居民用电',
  YSLX: '居民家庭用水',
  SFYRQ: '是',
  RQF: 3.2,
  SFYRS: '否',
  RSF: '',
  SFYZS: '否',
  ZSF: '',
  GNLX: '无供暖',
  GNFY: '',
})

const film = (at: number) => ({ SP: 'seed/clip-estate.mp4', SP_image: [art('tower3', at)] })

/**
 * The forward counterpart of `ago`; a negative number gives a past time. The first ten characters
 * of the result are the date.
 */
const inDays = (days: number) => stamp(Date.now() + days * DAY)
/**
 * Needs just the agency's id, so a project's `with_mechanism` is enough. The same `at` gives the
 * same person, which `sales` relies on.
 */
const contactOf = (agency: { id: number }, at: number) => pick(staffOf(agency), at)
/** The builder's own staff, who receive visitors and aren't brokers. */
const salesStaff = staffOf(builderAgency).filter((id) => !staffOf(brokerAgency).includes(id))

/**
 * The last pair holds days from now, so a negative start means that the activity has already
 * begun.
 */
const activity = (title: string, describe: string, total_number: number, [from, to]: [number, number]) => ({
  id: nextPartId(),
  title,
  describe,
  total_number,
  active_start: inDays(from),
  active_end: inDays(to),
})

/**
 * The city is the second part of a region such as 福建省-福州市-鼓楼区. Cities that aren't listed get 厦.
 */
const permitPrefix = (region: string) => ({ 福州市: '榕', 泉州市: '泉', 漳州市: '漳' })[region.split('-')[1]!] ?? '厦'

/** `opened`: how many days ago the sale began; negative if it is still to begin. `handover`: the day when
 *  the buyers get their keys. */
function timesOf(at: number, { state, tags }: NewProject) {
  const isBuilt = tags.includes('现房发售')
  // Being built outweighs the state. For `at` 2 the sale began 778 days ago if built and 108 if
  // under way, or begins in 22 days if still to come.
  const opened = isBuilt ? 760 + at * 9 : state === '待售' ? -20 - at : 90 + at * 9
  return { isBuilt, opened, handover: inDays(isBuilt ? -60 - at : 420 + at * 11).slice(0, 10) }
}

function sales(at: number, project: NewProject) {
  const { price, state, kind, region } = project
  const { isBuilt, opened, handover } = timesOf(at, project)
  const isHome = kind === '住宅'
  // Leaves out the contacts of both agencies at this position, one of whom `estate` makes the
  // project's own contact, so that person isn't also named as the agent of a recommended home.
  const agents = staffOf(brokerAgency).filter(
    (id) => id !== contactOf(builderAgency, at) && id !== contactOf(brokerAgency, at),
  )
  // A negative number gives a future date, which is how a coming sale gets its opening day.
  const day = (days: number) => ago(days).slice(0, 10)
  // The same layouts and sizes as in `houseTypes`, so the recommended homes match the types on
  // offer.
  const units = [0, 1, 2].map((n) => ({ layout: pick(layouts, at + n), area: sizeOf(at, n) }))
  // `parseInt` stops at the first dash, so 3-2-1 counts as 3 rooms. Project 0 has 2, 3 and 3,
  // which becomes 两房、三房. The default sort compares text, which is right for single digits.
  const rooms = [...new Set(units.map(({ layout: [hx] }) => Number.parseInt(hx)))].toSorted()
  // `estate` gets these values last. Permits are dated 14 days before the opening and numbered
  // without clashes, as `at * 3` leaves room for three buildings: project 2 has 0107 to 0109. A
  // sale still to come has no permit, recommended homes or opening news. Of the two extra
  // activities, a project on sale shows both, the first or none as `at % 3` is 0, 1 or 2.
  return {
    sell: [1, 2, 3].map((number) => ({
      CKJJ: price,
      CKZJ: areaRange(at, kind)
        .map((area) => Math.round((price * area) / 10_000))
        .join('-'),
      XSZT: number === 3 && state === '在售' ? '待售' : state,
      XSLD: `${number}号楼`,
      XSHX: isHome ? rooms.map((count) => `${'一两三四'[count - 1]}房`).join('、') : kind,
      ZXKPSJ: day(opened),
      ZJJFSJ: handover,
      YSZH:
        opened > 0
          ? `${permitPrefix(region)}房许字第${day(opened + 14).slice(0, 4)}${String(100 + at * 3 + number).padStart(4, '0')}号`
          : '办理中',
      FZSJ: opened > 0 ? day(opened + 14) : '-',
      BDLD: String(number),
    })),
    installment: [
      {
        FWYT: isHome ? '普通住宅' : kind,
        CQNX: isHome ? '70' : '40',
        JZLX: isHome ? '小高层' : '商业',
        LDH: '1,2,3,4,5,6',
        JZJG: '钢混结构',
      },
    ],
    active: [
      {
        ...activity('周末看房专车', '地铁口集合，含样板间讲解和周边配套走访', 18 + at * 3, [-6, 9.5 + (at % 12)]),
        active_rules: '每个账号报名一次，可带两位家人；到场后凭报名手机号领取资料。',
      },
      ...[
        activity('园林开放日', '示范区首次开放，设计师现场讲解', 0, [12, 14]),
        activity('首开认购礼', '认购即赠一年物业费', 96 + at * 5, [-opened, 30 - opened]),
      ].slice(0, state === '在售' ? 2 - (at % 3) : 0),
    ],
    recommend: units.slice(0, isHome && opened > 0 ? 3 : 0).map(({ layout: [hx, , toward], area }, n) => {
      // The same formula as in `houseTypes`, so equal homes cost the same in both places.
      const total = Math.round((area * price) / 10_000)
      // The second home has no reduced price; the others get 4% off, so 450 becomes 432. The third
      // has no agent. For `at` 1 the room numbers are 602, 902 and 1202.
      return {
        id: nextPartId(),
        LDH: n + 1,
        DYH: 1 + (n % 2),
        FH: 601 + n * 300 + (at % 3),
        HX: hx,
        CX: toward,
        MJ: area,
        YSZJ: total,
        YHZJ: n === 1 ? undefined : Math.round(total * 0.96),
        HXT: homePlan(hx, area),
        FWYT: '普通住宅',
        XSZT: state,
        hots: 40 + at * 7 + n * 13,
        HDQX: `${day(10)} 09~${inDays(20).slice(0, 10)} 18`,
        mechanism_with_user_id: n < 2 ? pick(agents, at + n) : undefined,
      }
    }),
    information: [
      ...(opened > 0
        ? [
            { BT: '取得预售许可证', SJ: day(opened + 14) },
            { BT: '首次开盘', SJ: day(opened) },
          ]
        : []),
      { BT: isHome ? '样板间开放' : '展示中心开放', SJ: day(Math.max(opened, 0) + 5) },
    ],
    dynamic: [
      { id: nextPartId(), SJ: newsOf(project), time: day(4 + at) },
      {
        id: nextPartId(),
        SJ: isBuilt ? '已通过竣工验收，可以直接看现房。' : '外立面施工完成过半，园林开始进场。',
        time: day(33 + at),
      },
    ],
  }
}

/**
 * The state is tested first, so the kind matters just for projects that are neither upcoming nor
 * nearly sold out.
 */
function newsOf({ state, kind }: NewProject): string {
  if (state === '待售') return '开盘时间已定，现在可以预约参观。'
  if (state === '尾盘') return '余房不多，一房一价，价目表以现场公示为准。'
  return kind === '住宅' ? '主力户型加推，现场可预约看实体样板间。' : '新推两层，可预约看现场。'
}

function estate(at: number, values: Partial<Estate> & Pick<Project, 'LPMC' | 'SSCQ' | 'SSSQ' | 'LPDZ'>): Estate {
  // Taken once and used for the uuid and for the buildings' `with_room`, which ties them to this
  // estate.
  const id = nextEstateId()
  // New projects belong to the builder unless they are in `soldByBrokers`; existing communities go
  // to the brokers. The choice also decides the contact person and the brand.
  const agency = values.fresh && !soldByBrokers.includes(String(values.LPMC)) ? builderAgency : brokerAgency
  // Defaults come first, and `values` replaces them, even where it holds an explicit undefined.
  // `building` and `house_type` must follow the spread, since they add to what `values` brought:
  // number, address and estate for buildings, and for each type the building at the same index, or
  // undefined if there is none.
  return {
    id,
    uuid: uuidOf('project', id),
    fresh: false,
    LRLX: '住宅',
    LPFM: art(at % 2 ? `tower${1 + (at % 3)}` : 'estate', at),
    XZDZ: values.LPDZ,
    KFS: pick(developers, at),
    KFQY: pick(developers, at),
    PP: agency === builderAgency ? builderAgency.PPMC : pick(developers, at),
    XQ_DMZP: [art(viewOf(values.LRLX, pick(['estate', 'tower3', 'park', 'tower1'], at)), at)],
    XQ_LDZP: [art('tower1', at), art('tower2', at)],
    XQ_PTZP: [art('park', at)],
    XQ_WLMZP: [art('estate', at)],
    XQ_YLZP: [art('park', at + 1)],
    XQ_SP: at % 3 || values.fresh ? [] : [`seed/${at % 2 ? 'clip-city' : 'clip-estate'}.mp4`],
    matching: [],
    advisers: [],
    status: projectStatus.published,
    hots: 120 + ((at * 97) % 900),
    like_count: 8 + ((at * 13) % 70),
    collection_number: 5 + ((at * 29) % 90),
    share_count: 2 + ((at * 7) % 30),
    with_user: contactOf(agency, at),
    with_mechanism: agency.id,
    created_at: ago(200 + at * 3),
    ...values,
    building: (values.building ?? []).map((building, n) => ({
      ...building,
      LDH: n + 1,
      XZDZ: `${values.LPDZ}${building.LDMC}`,
      with_room: id,
    })),
    house_type: (values.house_type ?? []).map((type, n) => ({ ...type, with_building: values.building?.[n]?.id })),
  }
}

/** Communities that have other buildings besides their towers, such as villas or garages. */
const besides: Record<string, { kind: string; floors: number; hasLift?: boolean } | undefined> = {
  听涛苑: { kind: '别墅', floors: 3 },
  银湖小镇: { kind: '别墅', floors: 3 },
  沧澜湾: { kind: '别墅', floors: 3 },
  和光公寓: { kind: '商住两用', floors: 24 },
  学府青苑: { kind: '商住两用', floors: 22 },
  江头晴园: { kind: '车库', floors: 1, hasLift: true },
  莲荷新舍: { kind: '车库', floors: 1 },
}

/**
 * Keeps the order province, city, district, joined by dashes, which `permitPrefix` depends on.
 */
const inXiamen = (region: string) => `福建省-厦门市-${region}`

/**
 * Ids are taken while this list is built, from top to bottom, so a new entry in the middle changes
 * which ids the later estates receive.
 */
export const sampleEstates: Estate[] = [
  ...communities.map(([name, alias, region, area, address, place, price, year, count, households, floors], at) => {
    // Worked out before the estate because the tags depend on whether a metro station is near.
    const matching = facilities(place)
    // Undefined for a community with nothing but towers. An extra building starts its own count,
    // which is why `estate` numbers the joined list afresh.
    const other = besides[name]
    return estate(at, {
      LPMC: name,
      LPBC: alias,
      SSCQ: inXiamen(region),
      SSSQ: area,
      LPDZ: address,
      LPBQ: hasMetro(matching) ? '地铁房、配套成熟' : '配套成熟',
      lat: place[0],
      lng: place[1],
      DJ: price,
      JCND: year,
      ZLDS: count,
      ZHS: households,
      XSZT: '售罄',
      info: plot(at, count, households),
      life: utilities(),
      building: [
        ...buildings(at, { count, floors, year }),
        ...(other ? buildings(at, { count: 1, floors: other.floors, year }, other.kind, other.hasLift) : []),
      ],
      house_type: houseTypes(at, price, '售罄'),
      matching,
    })
  }),
  ...businessPlaces.map(([name, region, area, address, place, price, year, floors, kind], n) => {
    // Goes on counting after the communities, so the pictures, phone numbers and sizes derived
    // from it don't begin again: after 20 communities, the first business place is 20.
    const at = communities.length + n
    return estate(at, {
      LRLX: kind,
      LPMC: name,
      SSCQ: inXiamen(region),
      SSSQ: area,
      LPDZ: address,
      LPBQ: kind === '商铺' ? '人流稳定、可明火' : '甲级写字楼、带客梯',
      LPFM: art(viewOf(kind), at),
      lat: place[0],
      lng: place[1],
      DJ: price,
      JCND: year,
      ZLDS: 2,
      ZHS: floors * 14,
      XSZT: '售罄',
      info: plot(at, 2, floors * 14),
      life: { ...utilities(), YDLX: '一般工商业用电', YSLX: '公共供水站用水' },
      building: buildings(at, { count: 2, floors, year }, kind === '商铺' ? '商业' : '写字楼'),
      matching: facilities(place),
    })
  }),
  ...newProjects.map((project, at) => {
    const { name, region, area, address, place, price, state, tags, kind } = project
    const isHome = kind === '住宅'
    // One finish for the whole project. `buildings` chooses its own from a longer list, so this
    // one is spread over each building afterwards.
    const ZX = pick(['精装修', '毛坯'], at)
    // The buildings' year is taken from the handover date, so both agree. The numbers of buildings
    // and households are written twice, here and in `plot`, and must be changed together.
    // Positions 12 and 25 are still in review, and films go to even positions.
    return estate(at, {
      fresh: true,
      LRLX: kind,
      LPMC: name,
      LPBC: '',
      SSCQ: region,
      SSSQ: area,
      LPDZ: address,
      SLDZ: `${address}营销中心`,
      JDSJ: '09:00-21:00',
      SFYZ: price > 55_000 ? '是' : '否',
      LPBQ: tags,
      LPMJ: areaRange(at, kind).join('-'),
      LPFM: art(viewOf(kind, pick(['estate', 'tower1', 'tower2', 'river2', 'tower3', 'river4'], at)), at),
      lat: place[0],
      lng: place[1],
      DJ: price,
      XSZT: state,
      ZLDS: 8 + (at % 9),
      ZHS: 640 + at * 52,
      status: at % 13 === 12 ? projectStatus.inReview : projectStatus.published,
      info: { ...plot(at, 8 + (at % 9), 640 + at * 52), ...(at % 2 ? {} : film(at)) },
      life: utilities(),
      building: buildings(
        at,
        { count: 6, floors: 26, year: Number(timesOf(at, project).handover.slice(0, 4)) },
        { 商铺: '商业', 写字楼: '写字楼', 住宅: '普通住宅' }[kind],
      ).map((building) => ({ ...building, ZX })),
      house_type: isHome ? houseTypes(at, price, state) : [],
      matching: [
        ...facilities(place),
        {
          id: nextPartId(),
          type: 'XX',
          name: `${area}商务中心（在建）`,
          XXDZ: `${area}8号`,
          lat: place[0] + 0.006,
          lng: place[1] - 0.004,
        },
      ],
      advisers: salesStaff.map((user) => ({ id: nextPartId(), user })),
      ...sales(at, project),
    })
  }),
  // A project about which few facts are known.
  estate(newProjects.length, {
    fresh: true,
    LPMC: '望山小筑',
    SSCQ: inXiamen('同安区'),
    SSSQ: '大同',
    LPDZ: '环城北路与朝元路交汇处',
    lat: 24.7402,
    lng: 118.1509,
    DJ: 21_000,
    sell: [{ CKJJ: 21_000 }],
    XSZT: '待售',
  }),
]

/**
 * These lists hold the same objects as `sampleEstates`, not copies. New projects are in neither
 * this one nor the next.
 */
export const homeCommunities = sampleEstates.filter(({ fresh, LRLX }) => !fresh && LRLX === '住宅')
export const businessCommunities = sampleEstates.filter(({ fresh, LRLX }) => !fresh && LRLX !== '住宅')
/**
 * Keeps the order of `sampleEstates`, so position 0 is the first new project, which gets more
 * questions and reviews than the others.
 */
const fresh = sampleEstates.filter((one) => one.fresh)

/**
 * Shared by questions and reviews, so the reviews carry on with the visitor after the last one who
 * asked. Changing the number of questions therefore changes who wrote the reviews.
 */
let next = 0
const visitor = () => pick(usersWithoutProfile, next++)

/** The latest of each project first. */
export const sampleQuestions: AskedQuestion[] = fresh.flatMap((project, at) =>
  nextQuestions(project.LRLX, at ? 1 : 4).map((line, n) => {
    // The question comes before the first bar, and each further part is a reply; a line without a
    // bar has none.
    const [content = '', ...replies] = line.split('｜')
    // The first reply comes a day after its question, and later ones follow at intervals of 0.2
    // days: project 0 with n 1 has a question 9 days old and replies 8 and 7.8 days old. Replies
    // come from staff of the project's own agency.
    return {
      id: nextQuestionId(),
      project: project.id,
      by: visitor(),
      content,
      created_at: ago(3 + at + n * 6),
      replies: replies.map((text, m) => ({
        id: nextCommentId(),
        by: contactOf({ id: project.with_mechanism }, at + m),
        content: text,
        created_at: ago(2 + at + n * 6 - m * 0.2),
      })),
    }
  }),
)

/** The latest of each project first. */
export const sampleComments: EstateComment[] = fresh
  .filter(({ advisers }) => advisers.length)
  .flatMap((project, at) =>
    nextReviews(project.LRLX, at ? at % 3 : 25).map((content, n) => ({
      id: nextCommentId(),
      on: project.uuid,
      by: visitor(),
      content,
      created_at: ago(1 + at + n * 2.6),
      likes: (at * 3 + n * 5) % 17,
    })),
  )

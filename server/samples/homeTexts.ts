/** Writes titles, tags, reviews and remarks for the sample listings. The line `顶楼视野开阔|顶楼 电梯` in `homes.txt` is
 *  a text for a home on the top floor of a building with a lift. */
import { readFileSync } from 'node:fs'
import { flatListing, floorLevel, holdingPeriod } from '../../src/model/houseDetails'
import { tagsOf } from '../../src/model/houseFacts'
import type { Facility } from '../../src/model/project'
import type { Listing } from '../../src/model/room'
import type { Room } from '../data/roomTypes'
import { distance } from '../map/places'
import type { Estate } from '../data/projectTypes'
import { sampleEstates } from './projectSamples'

type Traits = Set<unknown>

const communityOf = (room: Room) => sampleEstates.find(({ id }) => id === room.with_room)!

const seaside = ['环岛路', '会展', '五缘湾', '海沧湾']
const lakeside = ['湖滨', '马銮湾', '湖边水库']
const central = ['湖滨', '中山路', '莲花', '松柏', '江头']

/** Conditions in `homes.txt` can use the values of these fields as they are. For example, the text `朝北 夏天凉快|北`
 *  is only for a listing whose `CX` is 北. */
const stated = 'JYLX CX FWXZ FWYT KFSJ SFWY HKQK YWCW XQME ZLYQ FKFS XYZLSJ TCWLX WYZT'.split(' ')

const stopBy = ({ matching }: Estate) => matching[0]!.name

/** The values for the placeholders in braces. */
function detailsOf(room: Room): Record<string, string> {
  const { LPMC, lat, lng, matching } = communityOf(room)
  const nearest = (type: string) => matching.find((one) => one.type === type)!
  const [stop, school, clinic, market] = ['交通', '教育', '医疗', '生活'].map(nearest) as [Facility, ...Facility[]]
  const metres = distance({ lat: Number(lat), lng: Number(lng) }, { lat: Number(stop.lat), lng: Number(stop.lng) })
  return {
    小区: LPMC,
    室: `${'一两三四五六七'[Number.parseInt(room.HX ?? '') - 1]}房`,
    平: String(room.MJ),
    站: stop.name.split('(')[0]!,
    // The minutes on foot, at only 60 metres a minute: streets aren't straight, so the way is longer than the distance.
    分: String(Math.ceil(metres / 60)),
    校: school!.name,
    医: clinic!.name,
    店: market!.name,
  }
}

/** A listing's facts, in the words that `homes.txt` uses for traits. */
function traitsOf(room: Room): Traits {
  const community = communityOf(room)
  const flat = flatListing(room as Listing)
  const building = community.building[Number(room.with_building) - 1]
  const [rooms = 0, , baths] = flat.HX?.match(/\d+/g)?.map(Number) ?? []
  // A villa (别墅) isn't on one floor of a building.
  const isHouse = flat.FWYT === '别墅'
  const floor = !isHouse && Number(flat.XXDZ?.split('-')[1])
  // The app has two rules for a floor's level (低, 中 or 高): the headline of a listing's page uses `lowUpTo: 3`, all
  // other places don't. The sample texts mention the level only if both rules give the same level.
  const isPlain = !isHouse && floorLevel(flat) === floorLevel(flat, { lowUpTo: 3 })
  const level = isPlain ? floorLevel(flat) : ''
  const age = new Date().getFullYear() - Number(building?.JCND)
  const high = level === '高'
  const area = String(community.SSSQ)
  return new Set<unknown>([
    ...stated.map((name) => flat[name]),
    ...tagsOf(String(flat.YT ?? '')),
    flat.ZX ?? flat.ZXQK,
    flat.FWYT === '车库' ? '' : flat.LRLX,
    `${rooms}室`,
    rooms > 1 && '多室',
    baths === 2 && '两卫',
    `${floor}楼`,
    `${level}楼层`,
    floor === Number(flat.ZLC) && '顶楼',
    /南/.test(String(flat.CX)) && '向南',
    building?.SFYDT === '是' ? '电梯' : '步梯',
    age < 9 && '次新',
    age > 17 && '老小区',
    flat.SFMN && holdingPeriod(String(flat.SFMN)),
    flat.ZKYQ !== '不养宠物' && '可养宠物',
    /短租|无要求/.test(String(flat.ZQYQ)) && '可短租',
    /2年|无要求/.test(String(flat.ZQYQ)) && '可长租',
    String(flat.KFZCGS) === '0' && '可注册',
    Number(flat.MJ) < 60 && '小面积',
    Number(flat.MJ) > 300 && '大面积',
    stopBy(community).includes('地铁') ? '地铁' : '无地铁',
    flat.DYQK && `${flat.DYQK}抵押`,
    high && seaside.includes(area) && '看海',
    high && lakeside.includes(area) && '看湖',
    high && [...seaside, ...lakeside].includes(area) && '景观',
    central.includes(area) && '市中心',
    area === '会展' && 'CBD',
    /同安|翔安/.test(String(community.SSCQ)) && '远郊',
  ])
}

/** Hands out texts for listings. `next` returns the fitting text that was used least, and never one that the listing
 *  already has. */
function teller(lines: string[]) {
  const texts = lines.map((line) => {
    const [text = '', needs = ''] = line.split('|')
    return { text, needs: needs.split(' ').filter(Boolean), of: new Set<number>() }
  })
  const fitting = (traits: Traits) =>
    texts
      .filter(({ needs }) => needs.every((need) => need.split('/').some((one) => traits.has(one))))
      .toSorted((a, b) => a.of.size - b.of.size)
  return {
    fitting,
    next(traits: Traits, listing: number, most = Infinity): string {
      const next = fitting(traits).find(({ of }) => !of.has(listing) && of.size < most)
      next?.of.add(listing)
      return next?.text ?? ''
    },
  }
}

const sections = new Map(
  readFileSync(new URL('./homes.txt', import.meta.url), 'utf8')
    .split(/^# /m)
    .slice(1)
    .map((section) => {
      const [name = '', ...lines] = section.trim().split('\n')
      return [name, teller(lines)]
    }),
)

const titles = new Set<string>()
const toldOf = (parts: { of: Set<number> }[]) => parts.reduce((sum, { of }) => sum + of.size, 0)

export function textsFor(room: Room) {
  const traits = traitsOf(room)
  const next = (section: string, most?: number) =>
    sections
      .get(section)!
      .next(traits, room.id, most)
      .replace(/{.+?}/g, (name) => detailsOf(room)[name.slice(1, -1)]!)
  const isHome = room.LRLX === '住宅'
  const kind = isHome ? room.LRLX + room.JYLX : room.LRLX
  return {
    title(): string {
      const [starts, ends] = [`${kind}一`, `${kind}二`].map((section) => sections.get(section)!.fitting(traits))
      const [pair] = starts!
        .flatMap((start) => ends!.map((end) => ({ parts: [start, end], text: `${start.text} ${end.text}` })))
        .toSorted(
          (a, b) => Number(titles.has(a.text)) - Number(titles.has(b.text)) || toldOf(a.parts) - toldOf(b.parts),
        )
      titles.add(pair!.text)
      for (const { of } of pair!.parts) of.add(room.id)
      return pair!.text
    },
    tags: () =>
      sections
        .get(`${room.LRLX}标签`)!
        .fitting(traits)
        .slice(0, 4)
        .map(({ text }) => text)
        .join('、'),
    impression: () => next('带看反馈'),
    /** Empty once all texts that fit have been used. */
    remark: () => next('留言', 1),
    review: () => ({
      selling_points: isHome ? next('房子亮点') + next('价格和手续') : next('商办亮点'),
      unit_types_desc: next('户型'),
      community_introduction: next('小区'),
      surrounding_supporting: next('周边'),
      other_desc: traits.has('空置')
        ? '看房请提前一小时联系，钥匙在店里。'
        : '看房请提前一天联系，好和里面住的人约时间。',
    }),
  }
}

/** What is said of the sample homes and premises. In `homes.txt` each text names the traits that it needs after a "|". */
import { readFileSync } from 'node:fs'
import { flatListing, floorLevel, holdingPeriod, tagsOf } from '../../src/model/houseFacts'
import type { Listing } from '../../src/model/room'
import type { Room } from '../data/roomTypes'
import { sampleEstates } from './projectSamples'

type Traits = Set<unknown>

const seaside = ['环岛路', '会展', '五缘湾', '海沧湾']
const lakeside = ['湖滨', '马銮湾', '湖边水库']
const central = ['湖滨', '中山路', '莲花', '松柏', '江头']

/** Fields whose values are traits as they stand. */
const stated = 'JYLX CX FWXZ FWYT KFSJ SFWY YWCW XQME ZLYQ FKFS XYZLSJ TCWLX WYZT'.split(' ')

/** A listing's facts in the words that the texts below ask for. */
function traitsOf(room: Room): Traits {
  const community = sampleEstates.find(({ id }) => id === room.with_room)!
  const flat = flatListing(room as Listing)
  const building = community.building[Number(room.with_building) - 1]
  const [rooms = 0, , baths] = flat.HX?.match(/\d+/g)?.map(Number) ?? []
  // A house has floors of its own.
  const level = flat.FWYT === '别墅' ? '' : floorLevel(flat)
  const floor = level && Number(flat.XXDZ?.split('-')[1])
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
    community.matching.some(({ name }) => name.includes('地铁')) && '地铁',
    high && seaside.includes(area) && '看海',
    high && lakeside.includes(area) && '看湖',
    high && [...seaside, ...lakeside].includes(area) && '景观',
    central.includes(area) && '市中心',
    area === '会展' && 'CBD',
    /同安|翔安/.test(String(community.SSCQ)) && '远郊',
  ])
}

/** Tells of the texts that are true the one that was told least. */
function teller(lines: string[]) {
  const texts = lines.map((line) => {
    const [text = '', needs = ''] = line.split('|')
    return { text, needs: needs.split(' ').filter(Boolean), told: 0 }
  })
  const fitting = (traits: Traits) =>
    texts.filter(({ needs }) => needs.every((need) => need.split('/').some((one) => traits.has(one))))
  return {
    all: (traits: Traits) => fitting(traits).map(({ text }) => text),
    next(traits: Traits): string {
      const next = fitting(traits).reduce((a, b) => (b.told < a.told ? b : a))
      next.told++
      return next.text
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

/** The texts for one listing. */
export function tell(room: Room) {
  const traits = traitsOf(room)
  const next = (section: string) => sections.get(section)!.next(traits)
  const isHome = room.LRLX === '住宅'
  const kind = isHome ? room.LRLX + room.JYLX : room.LRLX
  return {
    title: () => [`${kind}一`, `${kind}二`].map(next).join(' '),
    tags: () => sections.get(`${room.LRLX}标签`)!.all(traits).slice(0, 4).join('、'),
    impression: () => next('带看反馈'),
    remark: () => next('留言'),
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

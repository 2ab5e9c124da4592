/** The places on the map: sample estates and metro stations, and invented places of daily life around any point. */
import { divisions } from '../../src/tables/regions/divisions'
import { businessPlaces, communities, metroStations, newProjects } from '../samples/estates'

export interface Point {
  lat: number
  lng: number
}

export interface Place extends Point {
  id: string
  name: string
  typecode: string
  type: string
  address: string
  district: string
  area: string
}

interface City extends Point {
  province: string
  name: string
  /** The telephone area code, which the map service sends as `citycode`. */
  code: string
}

const city = (province: string, name: string, code: string, [lat, lng]: [number, number]): City => ({
  province,
  name,
  code,
  lat,
  lng,
})

export const cities = [
  city('福建省', '厦门市', '0592', [24.49, 118.11]),
  city('福建省', '福州市', '0591', [26.07, 119.3]),
  city('福建省', '泉州市', '0595', [24.87, 118.68]),
  city('北京市', '北京市', '010', [39.9, 116.4]),
  city('天津市', '天津市', '022', [39.12, 117.2]),
  city('上海市', '上海市', '021', [31.23, 121.47]),
  city('重庆市', '重庆市', '023', [29.56, 106.55]),
  city('广东省', '广州市', '020', [23.13, 113.26]),
  city('广东省', '深圳市', '0755', [22.54, 114.06]),
  city('浙江省', '杭州市', '0571', [30.27, 120.15]),
  city('浙江省', '宁波市', '0574', [29.87, 121.55]),
  city('江苏省', '南京市', '025', [32.06, 118.8]),
  city('江苏省', '苏州市', '0512', [31.3, 120.58]),
  city('湖北省', '武汉市', '027', [30.59, 114.3]),
  city('湖南省', '长沙市', '0731', [28.23, 112.94]),
  city('四川省', '成都市', '028', [30.57, 104.07]),
  city('陕西省', '西安市', '029', [34.34, 108.94]),
  city('河南省', '郑州市', '0371', [34.75, 113.63]),
  city('山东省', '济南市', '0531', [36.65, 117.12]),
  city('山东省', '青岛市', '0532', [36.07, 120.38]),
  city('辽宁省', '沈阳市', '024', [41.8, 123.43]),
  city('辽宁省', '大连市', '0411', [38.91, 121.61]),
  city('吉林省', '长春市', '0431', [43.82, 125.32]),
  city('黑龙江省', '哈尔滨市', '0451', [45.8, 126.53]),
  city('河北省', '石家庄市', '0311', [38.04, 114.51]),
  city('山西省', '太原市', '0351', [37.87, 112.55]),
  city('安徽省', '合肥市', '0551', [31.82, 117.23]),
  city('江西省', '南昌市', '0791', [28.68, 115.86]),
  city('广西壮族自治区', '南宁市', '0771', [22.82, 108.37]),
  city('云南省', '昆明市', '0871', [24.88, 102.83]),
  city('贵州省', '贵阳市', '0851', [26.65, 106.63]),
  city('海南省', '海口市', '0898', [20.04, 110.2]),
  city('甘肃省', '兰州市', '0931', [36.06, 103.83]),
  city('青海省', '西宁市', '0971', [36.62, 101.78]),
  city('宁夏回族自治区', '银川市', '0951', [38.49, 106.23]),
  city('新疆维吾尔自治区', '乌鲁木齐市', '0991', [43.83, 87.62]),
  city('西藏自治区', '拉萨市', '0891', [29.65, 91.14]),
  city('内蒙古自治区', '呼和浩特市', '0471', [40.84, 111.75]),
]

/** The distance in metres. */
export const distance = (a: Point, b: Point): number =>
  Math.hypot(a.lat - b.lat, (a.lng - b.lng) * Math.cos((a.lat * Math.PI) / 180)) * 111_320

/** Much faster than a call of `distance` for each point. */
function nearest<T extends Point>(list: readonly T[], { lat, lng }: Point): T {
  const narrow = Math.cos((lat * Math.PI) / 180)
  let best = list[0]!
  let least = Infinity
  for (const one of list) {
    const square = (one.lat - lat) ** 2 + ((one.lng - lng) * narrow) ** 2
    if (square >= least) continue
    best = one
    least = square
  }
  return best
}

type Estate = [name: string, district: string, area: string, address: string, place: [number, number], kind: string]
const estate = ([name, district, area, address, [lat, lng], kind]: Estate, at: number): Place => ({
  id: `E${1001 + at}`,
  name,
  lat,
  lng,
  type: kind,
  typecode: kind === '住宅' ? '120302' : kind === '商铺' ? '060100' : '120201',
  address,
  district,
  area,
})

export const estates: Place[] = [
  ...communities.map(([name, alias, region, area, address, place]): Estate => {
    const whole = alias ? `${name}(${alias})` : name
    return [whole, region, area, address, place, '住宅']
  }),
  ...businessPlaces.map(([name, region, area, address, place, , , , kind]): Estate => [
    name,
    region,
    area,
    address,
    place,
    kind,
  ]),
  ...newProjects.map(({ name, region, area, address, place, kind }): Estate => [
    name,
    region.split('-').at(-1)!,
    area,
    address,
    place,
    kind,
  ]),
].map(estate)

export const METRO_STATION = '150500'
const stations = metroStations.map(([name, area, [lat, lng]], at): Place => ({
  id: `M${1 + at}`,
  name: `${name}站(地铁站)`,
  lat,
  lng,
  type: '地铁站',
  typecode: METRO_STATION,
  address: `${area}中路`,
  district: estates.find((one) => one.area === area)!.district,
  area,
}))
export const landmarks = [...estates, ...stations]

export const seaOutline: [lng: number, lat: number][] = [
  [118.05, 24.562],
  [118.075, 24.566],
  [118.105, 24.568],
  [118.14, 24.572],
  [118.175, 24.58],
  [118.2, 24.575],
  [118.225, 24.555],
  [118.245, 24.53],
  [118.3, 24.51],
  [118.6, 24.48],
  [118.6, 24],
  [117.9, 24],
  [117.95, 24.38],
  [118.01, 24.425],
  [118.04, 24.445],
  [118.045, 24.48],
  [118.047, 24.52],
]
export const islandOutline: [lng: number, lat: number][] = [
  [118.066, 24.452],
  [118.072, 24.436],
  [118.095, 24.428],
  [118.125, 24.428],
  [118.15, 24.437],
  [118.18, 24.452],
  [118.196, 24.472],
  [118.2, 24.5],
  [118.192, 24.525],
  [118.187, 24.545],
  [118.165, 24.556],
  [118.14, 24.555],
  [118.115, 24.556],
  [118.095, 24.545],
  [118.083, 24.525],
  [118.072, 24.505],
  [118.068, 24.48],
]

function within(shape: [number, number][], { lng, lat }: Point): boolean {
  let inside = false
  shape.forEach(([x, y], at) => {
    const [px, py] = shape.at(at - 1)!
    if (y > lat !== py > lat && lng < ((px - x) * (lat - y)) / (py - y) + x) inside = !inside
  })
  return inside
}
const isWater = (point: Point) => within(seaOutline, point) && !within(islandOutline, point)

/** A pseudo-random number from 0 to 1, always the same for the same arguments. */
export const chance = (a: number, b: number, salt = 0): number => {
  const value = Math.sin(a * 127.1 + b * 311.7 + salt * 74.7) * 43758.5453
  return value - Math.floor(value)
}

const kinds: [typecode: string, type: string, ending: string][] = [
  ['150700', '公交车站', '路口(公交站)'],
  ['141203', '小学', '小学'],
  ['060400', '超市', '生活超市'],
  ['090300', '诊所', '社区卫生服务中心'],
  ['110100', '公园广场', '口袋公园'],
  ['141204', '幼儿园', '幼儿园'],
  ['080100', '运动场馆', '健身中心'],
  ['141202', '中学', '中学'],
  ['060101', '购物中心', '购物广场'],
  ['090100', '综合医院', '医院'],
  ['080600', '影剧院', '影城'],
  ['160100', '银行', '储蓄所'],
]
/** The name of a made-up place consists of its area, one of these 27 parts, and its kind, such as "小学". Each cell of
 *  the map has up to three places. Nine neighbouring cells share the 27 parts, so nearby places never have the same. */
const parts =
  '东里 西园 南苑 北路 新村 一里 二里 中路 书香里 和平里 东路 小区 西路 南路 三里 四里 老街 桥头 市场 公园 花园 北苑 东园 西里 前社 后社 大厝'.split(
    ' ',
  )
const elsewhere = ['中山', '人民', '建设', '新华', '和平', '解放']
const CELL = 0.003
const pick = <T>(list: readonly T[], by: number) => list[Math.floor(by * list.length)]!

function invented(x: number, y: number): Place[] {
  return [0, 1, 2].flatMap((salt) => {
    const point = { lng: (x + chance(x, y, salt)) * CELL, lat: (y + chance(y, x, salt + 9)) * CELL }
    if (isWater(point)) return []
    const close = nearest(estates, point)
    const isNearEstate = distance(close, point) < 20_000
    const area = isNearEstate ? close.area : pick(elsewhere, chance(x >> 2, y >> 2))
    const name = area + parts[9 * salt + 3 * Math.abs(x % 3) + Math.abs(y % 3)]
    const [typecode, type, ending] = kinds[Math.floor(chance(x, y, salt + 30) * kinds.length)]!
    return {
      lat: point.lat,
      lng: point.lng,
      id: `P${x}-${y}-${salt}`,
      name: name + ending,
      typecode,
      type,
      address: `${area}${pick(['东路', '中路', '北路'], chance(x, y, salt + 20))}${1 + Math.floor(chance(y, x, salt + 40) * 320)}号`,
      district: isNearEstate ? close.district : '',
      area,
    }
  })
}

export function placesBetween(low: Point, high: Point, margin = 0): Place[] {
  const found: Place[] = []
  for (let x = Math.floor(low.lng / CELL) - margin; x <= high.lng / CELL + margin; x++)
    for (let y = Math.floor(low.lat / CELL) - margin; y <= high.lat / CELL + margin; y++) found.push(...invented(x, y))
  return found
}

/** Whether a place has one of the wanted types. The type code "090000" includes all codes that start with "09", and
 *  "090100" all codes that start with "0901". */
const fits = (typecode: string, types: string[]) =>
  !types.length || types.some((type) => typecode.startsWith(type.replace(/(00){1,2}$/, '')))

/** Around a point, places are invented up to about this many metres away. Inventing them for a whole city would block
 *  the server for seconds. */
const FAR = 5000

export function placesAround(
  centre: Point,
  { radius = 3000, types = [] as string[], keywords = '' },
): (Place & { distance: number })[] {
  const reach = Math.min(radius, FAR) / 100_000
  const corner = (sign: number) => ({ lat: centre.lat + sign * reach, lng: centre.lng + sign * reach })
  const found = [...landmarks, ...placesBetween(corner(-1), corner(1))]
  return found
    .filter(({ typecode }) => fits(typecode, types))
    .filter((one) => (keywords ? (one.name + one.address).includes(keywords) : distance(one, centre) <= radius))
    .map((one) => ({ ...one, distance: Math.round(distance(one, centre)) }))
    .sort((a, b) => a.distance - b.distance)
}

export function addressOf(point: Point) {
  const home = nearest(cities, point)
  const estate = nearest(estates, point)
  const close = distance(estate, point) < 20_000
  const units = divisions.flatMap((division) => [division, ...division.units]).find(({ name }) => name === home.name)
  const district = close ? estate.district : (units?.units[0]?.name ?? '')
  return { ...home, district, street: close ? estate.address : `${pick(elsewhere, chance(point.lat, point.lng))}路` }
}

import { estates } from '../../server/data/projects'
import { onShelf, rooms, rowOf } from '../../server/data/rooms'
import { top } from '../app'
import type { Visit } from '../visit'

const DETAIL = 'pages/houseDetail'
const xiamen = { city: 350200, cityName: '厦门市' }

const ofKind = (LRLX: string, JYLX: string) =>
  rooms.filter((one) => one.LRLX === LRLX && one.JYLX === JYLX && one.with_mechanism && onShelf(one))
const home = rooms.find(({ name }) => name === '湖滨里 南北通透 满五唯一')!
const kinds = ['住宅', '商铺', '写字楼'].flatMap((LRLX) => ['出售', '出租'].map((JYLX) => ofKind(LRLX, JYLX)))
const owners = rooms.find((one) => !one.with_mechanism && one.SJ)!
const projects = estates.filter(({ fresh, XSZT }) => fresh && XSZT === '在售')

export default [
  ...['secondHouse', 'thirdHouse', 'fourHouse', 'newHouse', 'findHouse'].map((name) => ({
    path: `pages/home/eightPage/${name}`,
    query: xiamen,
  })),
  { path: 'pages/home/eightPage/serve' },
  ...[...kinds.map(([first]) => first!), owners].map(({ uuid: id, JYLX, LRLX }) => ({
    path: `${DETAIL}/roomDetail/index`,
    query: { id, JYLX, LRLX },
  })),
  {
    path: `${DETAIL}/roomDetail/index`,
    query: { id: home.id },
    steps: (page) => top(page).getByRole('button', { name: '对比' }).click(),
  },
  { path: `${DETAIL}/secondHouse/index`, query: { id: home.with_room } },
  ...kinds.map(([first]) => ({ path: `${DETAIL}/more/moreInfo`, query: { id: first!.uuid } })),
  ...[kinds[0]!, kinds[4]!].map(([one, other]) => ({
    path: `${DETAIL}/roomDetail/contrastPage`,
    query: { id: one!.uuid, oid: other!.uuid, type: 'house' },
  })),
  { path: `${DETAIL}/roomDetail/contrastPage`, query: { id: projects[0]!.id, oid: projects[1]!.id, type: 'project' } },
  { path: `${DETAIL}/moreRoom/moreRoom`, query: { id: home.with_mechanism } },
  { path: `${DETAIL}/morePersonnel/morePersonnel`, query: { id: home.with_mechanism } },
  { path: 'pages/house/list/sameProjectHouse', query: { id: home.with_room } },
  { path: `${DETAIL}/more/moreLookList`, query: { id: rowOf(home).id } },
  { path: `${DETAIL}/more/map` },
] satisfies Visit[]

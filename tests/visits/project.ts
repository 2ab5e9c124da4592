import { estates } from '../../server/data/projects'
import { top } from '../app'
import type { Visit } from '../visit'

const DETAIL = 'pages/houseDetail'
const LISTING = 'pages/house/listing'

const ENTRY = 'pages/mi/certification/publish'

const named = (name: string) => estates.find(({ LPMC }) => LPMC === name)!
const [project, bare] = [named('澜悦湾'), named('望山小筑')]
const community = named('湖滨里')
const building = { id: community.id, build_id: community.building[0]!.id }
const query = { id: project.id }

export default [
  { path: `${DETAIL}/index`, query },
  { path: `${DETAIL}/index`, query: { ...query, type: 'recommend', recommendsId: project.recommend![0]!.id } },
  { path: `${DETAIL}/index`, query: { id: bare.id } },
  { path: `${DETAIL}/more/houseInformation`, query },
  { path: `${DETAIL}/similarHouse`, query },
  { path: `${DETAIL}/more/goldBroker`, query },
  { path: `${DETAIL}/more/dynamicMore` },
  {
    path: `${LISTING}/peripheryInfo/peripheryInfo`,
    query: { title: project.LPMC, latitude: project.lat, longitude: project.lng },
  },
  { path: `${LISTING}/projectInfo/webView`, query: { url: `/oss/${project.house_type[0]!.YBFSJT}` } },
  { path: `${LISTING}/projectInfo`, query },
  { path: `${LISTING}/projectInfo`, query: { id: bare.id } },
  ...['buildingList', 'completeList', 'houeList'].map((name) => ({ path: `${LISTING}/details/${name}`, query })),
  { path: 'pages/house/floorDict/floorDict' },
  { path: `${ENTRY}/createSale`, query: { id: community.id, title: '楼盘详情' } },
  { path: `${ENTRY}/buildingType`, query: building },
  ...[
    { path: `${ENTRY}/createSale` },
    { path: `${ENTRY}/createSale`, query: { id: community.id, title: '楼盘编辑' } },
    { path: `${ENTRY}/qBulid` },
    ...['editSale', 'infors', 'housetype', 'buildingType', 'completeSet'].map((name) => ({
      path: `${ENTRY}/${name}`,
      query: { id: community.id },
    })),
    { path: `${ENTRY}/completeSet`, query: { id: community.id, matching_id: community.matching[0]!.id } },
    { path: `${ENTRY}/buildingType`, query: building },
  ].map((visit) => ({ ...visit, as: 'admin' as const })),
  {
    path: `${ENTRY}/buildingType`,
    query: building,
    as: 'admin',
    steps: (page) => top(page).getByRole('button', { name: '添加主力户型' }).click(),
  },
] satisfies Visit[]

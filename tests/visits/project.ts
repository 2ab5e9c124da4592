import { estates } from '../../server/data/projects'
import type { Visit } from '../visit'

const DETAIL = 'pages/houseDetail'
const LISTING = 'pages/house/listing'

const named = (name: string) => estates.find(({ LPMC }) => LPMC === name)!
const [project, bare] = [named('澜悦湾'), named('望山小筑')]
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
] satisfies Visit[]

import { estates } from '../../server/data/projects'
import { onShelf, rooms } from '../../server/data/rooms'
import type { Visit } from '../visit'

const DETAIL = 'pages/houseDetail'
const LISTING = 'pages/house/listing'

const listing = (kind: string, trade: string) => ({
  id: rooms.find((one) => onShelf(one) && one.LRLX === kind && one.JYLX === trade)!.uuid,
})

export default [
  { path: `${DETAIL}/secondDetails/index`, query: listing('住宅', '出售') },
  { path: `${DETAIL}/rentalDetails/index`, query: listing('住宅', '出租') },
  { path: `${DETAIL}/rentalDetails/index`, query: listing('商铺', '出售') },
  { path: `${LISTING}/details/businessDetails`, query: { id: estates.find(({ LPMC }) => LPMC === '澜悦湾')!.id } },
  ...['bureauDetails', 'houseDetails', 'leaseDetails'].map((name) => ({ path: `${LISTING}/details/${name}` })),
  ...['followUp', 'takeLook'].map((name) => ({ path: `${LISTING}/tool/${name}` })),
  ...['isLease', 'housingMore', 'lookHouse', 'housing', 'used', 'month'].map((name) => ({
    path: `${DETAIL}/more/${name}`,
  })),
  ...['servicePage/index', 'helpMe', 'secondDetails/payment', 'secondDetails/detailsMonth'].map((name) => ({
    path: `${DETAIL}/${name}`,
  })),
  { path: 'pages/home/informationDetails/waterfall', query: { id: 1 } },
  { path: 'pages/home/informationDetails/rentShop', query: { title: '商铺' } },
] satisfies Visit[]

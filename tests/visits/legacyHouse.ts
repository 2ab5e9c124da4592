import { estates } from '../../server/data/projects'
import { onShelf, rooms } from '../../server/data/rooms'
import type { Visit } from '../visit'

const DETAIL = 'pages/houseDetail'
const LISTING = 'pages/house/listing'

const listing = (kind: string, trade: string) => ({
  id: rooms.find((one) => onShelf(one) && one.LRLX === kind && one.JYLX === trade)!.uuid,
})

export default [
  {
    path: `${DETAIL}/secondDetails/index`,
    query: listing('住宅', '出售'),
    shows: [
      '联排别墅 前后带花园',
      '1557万 售价',
      '268㎡ 建筑面积 单价： 58097.01元/㎡',
      '地区： 厦门市思明区曾厝垵北路18号',
    ],
  },
  {
    path: `${DETAIL}/rentalDetails/index`,
    query: listing('住宅', '出租'),
    shows: ['700元/月', '1室0厅1卫 户型 20m² 面积 10 楼层 东 朝向', '小区： 新店星苑'],
  },
  {
    path: `${DETAIL}/rentalDetails/index`,
    query: listing('商铺', '出售'),
    shows: ['585万', '86m² 面积 1 楼层 南 朝向'],
  },
  {
    path: `${LISTING}/details/businessDetails`,
    query: { id: estates.find(({ LPMC }) => LPMC === '澜悦湾')!.id },
    shows: ['386万 售价', '单价： 56800元/㎡', '地区： 厦门市湖里区环湾路与金湖路交汇处'],
  },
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

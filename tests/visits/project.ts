import { estates } from '../../server/data/projects'
import { top } from '../app'
import type { Visit } from '../visit'

const DETAIL = 'pages/houseDetail'
const LISTING = 'pages/house/listing'

const ENTRY = 'pages/mi/certification/publish'

const named = (name: string) => estates.find(({ LPMC }) => LPMC === name)!
const [project, bare] = [named('澜悦湾'), named('望山小筑')]
const sales = project.sell![0]!
const community = named('湖滨里')
const building = { id: community.id, build_id: community.building[0]!.id }
const query = { id: project.id }

export default [
  {
    path: `${DETAIL}/index`,
    query,
    shows: [
      '澜悦湾 在售 临山临水 地铁沿线 高端社区 56800元/㎡ 参考均价 386-625万元 参考总价 68-110㎡ 2室/3室',
      `开盘时间： ${sales.ZXKPSJ} 开盘通知 用途： 普通住宅 产权： 70`,
      '周末看房专车 地铁口集合，含样板间讲解和周边配套走访 当前18人报名',
      '3号楼-1单元-1201 66 3室2厅2卫 110㎡ 澜悦湾 600万元（54545.45元/㎡） 625万元（56818.18元/㎡）',
      '3-2-1 建面90㎡/朝南 约511万/套',
      '用地面积： 18000㎡ 建筑面积： 62000㎡ 总户数： 640户 绿化率： 30% 容积率： 3.44',
      '开发商： 鹭澜置业 物业公司： 安里物业 物业费： 1.8元/㎡/月',
      '五缘湾站(地铁站) 直线0.32km',
      '25条评价',
      '4条问答',
    ],
  },
  {
    path: `${DETAIL}/index`,
    query: { ...query, type: 'recommend', recommendsId: project.recommend![2]!.id },
    shows: [
      '推荐房源：3号楼-1单元-1201 住宅 600万 优惠总价 3室2厅2卫 房型 南 朝向 110㎡ 建筑面积',
      '预售单价： 56818.18元/㎡ 预售总价： 625万 优惠单价： 54545.45元/㎡',
    ],
  },
  {
    path: `${DETAIL}/index`,
    query: { id: bare.id },
    shows: ['待售 21000元/㎡ 参考均价 暂未公示 参考总价', '地址： 环城北路与朝元路交汇处'],
  },
  {
    path: `${DETAIL}/more/houseInformation`,
    query,
    shows: [
      '参考均价： 56800元/m² 参考总价： 386-625万元 物业类型： 住宅 建筑类型： 小高层',
      '品牌： 澜湾地产 开发商： 鹭澜置业',
      `最新开盘： ${sales.ZXKPSJ} 最近交房： ${sales.ZJJFSJ} 售楼地址： 环湾路与金湖路交汇处营销中心`,
      '厦房许字第20',
      '规划车位： 576 车位配比： 1:0.9 规划楼栋： 8 规划户数： 640',
    ],
  },
  { path: `${DETAIL}/similarHouse`, query, shows: ['3室2厅1卫 建筑面积90㎡/朝南 约511万/套'] },
  { path: `${DETAIL}/more/goldBroker`, query, shows: ['潘少聪 叶承泽'] },
  { path: `${DETAIL}/more/dynamicMore` },
  {
    path: `${LISTING}/peripheryInfo/peripheryInfo`,
    query: { title: project.LPMC, latitude: project.lat, longitude: project.lng },
  },
  { path: `${LISTING}/projectInfo/webView`, query: { url: `/oss/${project.house_type[0]!.YBFSJT}` } },
  {
    path: `${LISTING}/projectInfo`,
    query,
    shows: [
      '625-386万 公示总价 600-371万 优惠总价',
      '公示均价： 56800元/平 开发商： 鹭澜置业 用途： 住宅 楼栋： 8栋 户数： 640户',
      '楼盘地址： 环湾路与金湖路交汇处 地图 售楼地址： 环湾路与金湖路交汇处营销中心 接待时间： 09:00-21:00',
      '3室2厅2卫 尾盘 平层/南朝向 建面110m² 约625万/套',
      '产权年限： 70年 梯户比例： 2梯4户 装修： 精装修 结构： 2单元,26层,4户',
      '占地面积： 18000m² 楼栋数量： 8栋 规划车位： 576个 车位比： 1:0.9 总建筑面积： 62000m²',
      '2栋 | 2单元 | 901号 普通住宅 3室2厅1卫 | 南 约511万 90平',
    ],
  },
  { path: `${LISTING}/projectInfo`, query: { id: bare.id }, shows: ['望山小筑 待售', '公示均价： 21000元/平'] },
  { path: `${LISTING}/details/buildingList`, query, shows: ['5号楼 6号楼'] },
  { path: `${LISTING}/details/completeList`, query, shows: ['名称:五缘湾一里小学 类型:教育'] },
  { path: `${LISTING}/details/houeList`, query, shows: ['B户型 朝向: 南 价格: 56800(元) 面积: 90(m²)'] },
  { path: 'pages/house/floorDict/floorDict' },
  {
    path: `${ENTRY}/createSale`,
    query: { id: community.id, title: '楼盘详情' },
    shows: [
      '楼盘名称: 湖滨里 楼盘别名: 一期 总楼栋数: 8 总户数: 964 所属城区: 福建省/厦门市/思明区 所属商圈: 湖滨',
      '占地面积: 18000 m² 建筑面积: 62000 m² 容积率: 3.44 绿化率: 30 %',
      '地上车位数: 97 地下车位数: 771',
      '物业公司: 安里物业 物业电话: 0592-5510000 物业服务费: 1.8 元 停车服务费: 80 元',
    ],
  },
  {
    path: `${ENTRY}/buildingType`,
    query: building,
    shows: ['楼栋名称: 1号楼', '楼层地上: 共 18 层 楼层地下: 共 1 层 室数: 共 4 室', '面积: 68 户型: 2室1厅1卫'],
  },
  ...[
    { path: `${ENTRY}/createSale` },
    {
      path: `${ENTRY}/createSale`,
      query: { id: community.id, title: '楼盘编辑' },
      shows: [
        '福建省/厦门市/思明区',
        '湖滨里 一期 8 964 湖滨南路128号 鹭澜置业 18000 62000 30 97 771 3.2',
        '安里物业 0592-5510000 1.8 80',
      ],
    },
    { path: `${ENTRY}/qBulid` },
    { path: `${ENTRY}/editSale`, query: { id: community.id }, shows: ['湖滨里 一期 8 964 湖滨'] },
    {
      path: `${ENTRY}/infors`,
      query: { id: community.id },
      shows: ['18000 62000 30 3.44 97 771 1:0.9 1.8 80 鹭澜置业 安里物业 0592-5510000 3.2'],
    },
    ...['housetype', 'buildingType', 'completeSet'].map((name) => ({
      path: `${ENTRY}/${name}`,
      query: { id: community.id },
    })),
    {
      path: `${ENTRY}/completeSet`,
      query: { id: community.id, matching_id: community.matching[0]!.id },
      shows: ['类型: 交通', '湖滨站(地铁站) 湖滨中路'],
    },
    {
      path: `${ENTRY}/buildingType`,
      query: building,
      shows: ['梯户比例: 二梯四户', '建筑类型: 塔楼', '1号楼 湖滨南路128号1号楼 2 18 1 4 1 2 2 2012'],
    },
  ].map((visit) => ({ ...visit, as: 'admin' as const })),
  {
    path: `${ENTRY}/buildingType`,
    query: building,
    as: 'admin',
    steps: (page) => top(page).getByRole('button', { name: '添加主力户型' }).click(),
  },
] satisfies Visit[]

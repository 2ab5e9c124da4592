/*
 * Builds the choice lists for listings and estates once, at load time, and freezes them deeply,
 * since all callers get the same arrays. Most lists come straight from a text through `labels`.
 * The layout picker is generated by nested calls of `upTo7`, and two lists are taken over from the
 * customer lists, which must therefore be loaded first and must not import this module. Some keys,
 * such as `towardList` and `renovationList`, also exist there with other entries, so the two
 * tables can't be merged.
 */
import { deepFreeze } from '../copy'
import { labels } from '../labels'
import type { DictEntry } from '../types'
import { customerLists } from './customer'
import { grouped } from './entries'

/**
 * The order matters: `labelLeaseList` drops the first three labels (不限购, 满五年, 满两年) by position and
 * starts at 地铁房. A label for sales only must go among these first three, and the number in `slice`
 * must then grow with it.
 */
const labelSellList = labels(
  '不限购 满五年 满两年 地铁房 学区房 景观房 市中心 豪装房 临CBD 临街 社区底商 商业街店铺 纯写字楼 商务公寓 可注册 有电梯 精装修 免租 可餐饮',
)

/** Picker entries from `first` to 7, such as 1室 to 7室. `children` are the entries of the next column. */
const upTo7 = (first: number, unit: string, children?: DictEntry[]): DictEntry[] =>
  Array.from({ length: 8 - first }, (_, index) => {
    // The length `8 - first` makes 7 the last number: from 1 there are seven entries, from 0
    // eight, 0厅 to 7厅. All entries of a column refer to the same `children` array, so 1室 and 7室
    // open the very same objects. Freezing keeps a change under one from showing up under the
    // others.
    const name = `${first + index}${unit}`
    return { name, value: name, children }
  })

/** The choices in forms of listings and estates. Don't reword them: the server's records contain these texts. */
export const roomLists = deepFreeze({
  // Listing labels
  labelSellList,
  labelLeaseList: labelSellList.slice(3),

  // Layout and finish
  unitTypeList: upTo7(1, '室', upTo7(0, '厅', upTo7(0, '卫'))),
  towardList: labels('东 东南 南 西南 西 西北 北 东北'),
  renovationList: labels('毛坯 简装装修 精装修 豪华装修'),
  renovationList2: labels('毛坯 简装 精装 豪装'),

  // Ownership and purpose
  transactionOwnershipList: labels(
    '商品房 已购公房 房改房 售后公房 公产房 使用权（企业房） 央产房 经济适用房 一类经济适用房 二类经济适用房 动迁安置房 两限房 地产房 使用权 乡产 私产 军产 拆迁还建房 集资房 自住型商品房 定向安置房 公租房 廉租房 校产 宗教产 安居型商品房 回迁房 经济困难房 平价房 共有产权房 拆迁安置房 人才公寓 宅基房 保障性住房 自建房',
  ),
  housePurposeList: labels(
    '车库 普通住宅 别墅 写字楼 商业 工业厂房 平房 商住两用 花园洋房 老公寓 底商 商业办公类 公寓 酒店式公寓 住宅式公寓 公寓（住宅） 公寓/住宅 公寓/公寓 单身公寓（住宅） 服务式公寓 商务公寓',
  ),
  propertyRightsStructureList: labels('一手 二手独有 二手共有 二手法人独有 二手法人共有'),
  isFullN: labels('房本日期 契税票日期 其他日期'),
  householdSituation: labels('有户口，可迁出 有户口，不可迁出 无户口，可迁出 无户口，不可迁出'),

  // Occupancy, viewing and entrustment
  housesStatusList: labels('自住 空置 出租中 经营中'),
  openHomeTimeList: labels('下班后可看 提前预约随时可看 只周末可看 有租户需预约'),
  keySituationList: labels('在外中介 在物业 在业主处 其他情况'),
  entrustList: grouped({
    人际开发: labels('老客户 转介绍 物业开发 保安开发 内部员工 社区服务'),
    实体开发: labels('店面接待 社区开发'),
    其他: labels('其他'),
  }),

  // Seller
  sellReasonList: labels('更新换房 孩子就学 处置资产 换工作地 其它'),
  sellCycleList: labels('无 1个月 2个月 3个月 6个月'),
  maritalStatusList: labels('未婚 已婚 离异 丧偶'),
  paymentMethodList: customerLists.paymentMethod,

  // Rental
  leaseTermRequirementList: labels(
    '短租（1-3个月） 短租（4-6个月） 短租（7-12个月） 1年以内 2年以内 3年以内 3年及以上 无要求',
  ),
  tenantRequirementsList: labels('朋友合租 情侣 一家人 企业员工宿舍 仅限女生 上班族 补助老人 不养宠物 无要求'),
  housingFacilitiesList: labels('暖气 宽带 天然气 无设施'),
  furnitureList: labels('床 衣柜 桌椅 单人床 双人床 沙发 无家具'),
  homeElectric: labels('电视 冰箱 洗衣机 空调 热水器 微波炉 燃气灶 油烟机 电磁炉灶 无家电'),

  // Shops and offices
  propertyTypeList: labels('社区底商 临街店铺 档口摊位 综合商业体 写字楼 其他'),
  storeFormatList: customerLists.storeFormatList,
  stopTypeList: labels('无车位 免费使用 车位可租 待确定'),
  furnitureSituationList: labels('包含 不包含 待确定'),
  TrransferFeeList: labels('业主直租，无转让费 转租，无转让费 转租，有转让费'),

  // Estates
  communityFacilitiesList: labels(
    '游泳池 小区花园 运动场地 康乐设施 会所 健身房 大堂 活动中心 水系 儿童游乐 小区幼儿园',
  ),
  waterTypeLIst: labels('居民家庭用水 城市居民家庭用水 农民家庭用水 公共供水站用水'),
  electricTypeList: labels('居民用电 农业用电 大工业用电 一般工商业用电'),
  heatingTypeList: labels('无供暖 集中供暖 地板辐射供暖 燃气供暖'),
})

/*
 * Builds the choice lists once, when the module loads, and freezes them with all their entries,
 * since the importing modules share the same objects. Texts become entries through `labels` and
 * `ranges`, while `grouped` and `nested` add a second picker column. Lists needed both alone and
 * inside a grouped list are constants above the table, so the two uses can't drift apart. The
 * demand fields read their choices here, the index module passes the lists on, and the room lists
 * reuse `paymentMethod` and `storeFormatList`, so a change to those two reaches the listing forms
 * as well.
 */
import { deepFreeze } from '../copy'
import { labels } from '../labels'
import { grouped, nested, ranges } from './entries'

/**
 * The value is the text up to the first character that is neither a digit nor a hyphen:
 * "1-1500元/月" gives "1-1500", and "8000元/月以上" gives "8000". A value without a hyphen therefore
 * means an open upper end. Neighbours share their limit, so 1500 lies in two ranges.
 */
const rentListZZ = ranges('1-1500元/月 1500-2000元/月 2000-3000元/月 3000-5000元/月 5000-8000元/月 8000元/月以上')
const rentListSP = ranges(
  '1-5000元/月 5000-8000元/月 8000-10000元/月 10000-20000元/月 20000-50000元/月 50000-100000元/月',
)
/**
 * Unlike the rents of homes, this list and the one for shops end at 100000 and have no open last
 * entry.
 */
const rentListXZL = ranges('1-10000元/月 10000-20000元/月 20000-30000元/月 30000-50000元/月 50000-100000元/月')
/**
 * Serves shops and offices: `monovalentListXZL` is this same array, and both groups of
 * `monovalentList` open it. An edit here changes all of them. Only the part before 元 counts for
 * the value, so "90-120元/㎡/月" gives "90-120".
 */
const monovalentListSP = ranges(
  '1-90元/㎡/月 90-120元/㎡/月 120-150元/㎡/月 150-210元/㎡/月 210-270元/㎡/月 270-360元/㎡/月 360-1000元/㎡/月',
)
/**
 * Values are unique only within one list. "150-200" and "200" occur here and in the list for
 * shops, so a stored value needs the property type to find its list. In `areaList` the first
 * column supplies that type.
 */
const areaListZZ = ranges('1-50㎡ 50-70㎡ 70-90㎡ 90-110㎡ 110-130㎡ 130-150㎡ 150-200㎡ 200㎡以上')
const areaListSP = ranges('1-20㎡ 20-50㎡ 50-100㎡ 100-150㎡ 150-200㎡ 200㎡以上')
const areaListXZL = ranges('1-100㎡ 100-300㎡ 300-500㎡ 500-1000㎡ 1000-2000㎡ 2000㎡以上')

/** The choices in forms of customers, agencies and feedback, some also for listings. Don't reword them: the server's
 *  records contain most of these texts. */
export const customerLists = deepFreeze({
  // Customers
  sex: labels('男 女'),
  entrustList: grouped({
    人际开发: labels('老客户 转介绍 物业开发 保安开发 内部员工 社区服务'),
    实体开发: labels('店面接待 社区开发'),
    网络端口: labels('58同城 安居客 小鱼网 其他网络'),
    其他: labels('其他'),
  }),
  customerGroup: labels('优质客户 一般客户 其他客户'),
  loansList: labels('无贷款 本市有 其他城市有'),
  demandTypeList: nested('买二手 租赁 买新房', labels('住宅 商铺 写字楼')),

  // Prices and rents
  totalPriceList: ranges(
    '50-100万 100-150万 150-200万 200-250万 250-300万 300-500万 500-800万 800-1000万 1000-2000万 2000万以上',
  ),
  downPaymentsList: ranges(
    '1-50万 50-100万 100-150万 150-200万 200-250万 250-300万 300-500万 500-800万 800-1000万 1000万以上',
  ),
  monthlySupply: ranges('1-5000元 5000-10000元 10000-20000元 20000-50000元 50000-100000元 100000-200000元'),
  rentListZZ,
  rentListSP,
  rentListXZL,
  rentList: grouped({ 租住宅: rentListZZ, 租商铺: rentListSP, 租写字楼: rentListXZL }),
  monovalentListSP,
  monovalentListXZL: monovalentListSP,
  monovalentList: nested('租商铺 租写字楼', monovalentListSP),

  // Floor areas
  areaListZZ,
  areaListSP,
  areaListXZL,
  areaList: grouped({ 住宅: areaListZZ, 商铺: areaListSP, 写字楼: areaListXZL }),

  // Home preferences
  roomList: nested('1居 2居 3居 4居 5居 5居以上', labels('1居 2居 3居 4居 5居 5居以上')),
  objectiveList: labels('不限 刚需 改善 教育 婚房 投资 其他'),
  paymentMethod: labels('不限 全款 公积金贷款 商业贷款 组合贷款'),
  renovationList: labels('不限 毛坯 简装 精装 豪装'),
  towardList: labels('不限 东 东南 南 西南 西 西北 北 东北'),
  floorList: labels('不限 低楼层 中楼层 高楼层 不要一层'),
  buildingAgeList: labels('不限 5年内 5-10年 10-15年 15-20年 20年以上'),
  useToList: labels('普通住宅 商住两用 别墅 商铺 其他'),
  GFZZ: labels('未知 具备 不具备'),
  leaseTermList: labels('一个月以内 1-3个月 4-6个月 7-9个月 一年以上 长期'),
  otherRequirementsList: labels('养宠物 要办理居住证 有电梯'),

  // Shops and offices
  otherRequirementsList2: labels('面宽大 层高大 临街 空铺 其他'),
  storeTypeList: labels('临街店铺 档口摊位 综合商业体 写字楼 其他'),
  storeFormatList: labels('餐饮 美容美发 儿童亲子 休闲娱乐 生活服务 零售 批发 宾馆住宿 汽车服务 其他'),
  ancillaryfacilitiesList: labels('可明火 可外摆 停车位 天然气 排烟 上水 下水 排污 380V 客梯 货梯 扶梯 中央空调 其他'),
  houseList: labels('可注册公司 有老板间 有会议室 带办公家具 带停车位 其他'),
  areaInfoList: labels('靠近地铁站 有优惠政策 其他'),
  buildingDetailsList: labels('甲级写字楼 知名物业公司 名气入住 带客梯 带货梯 其他'),
  DZ: labels('整层 整栋'),

  // Agencies and feedback
  QX: [
    { name: '管理员', value: 'G' },
    { name: '运营负责人', value: 'F' },
    { name: '运营合伙人', value: 'H' },
    { name: '运营成员', value: 'C' },
  ],
  institution_type: grouped({ 企业机构: labels('自媒体 群媒体 MCN'), 组织机构: labels('国家机构 社群团体') }),
  industryType: grouped({
    信息传媒: labels('内容创作 互联网运营 信息通信 广告传媒 广播电视 电影音乐 视频直播 电子游戏 报刊出版'),
    技术服务: labels('法律 会计 审计 税务 评估 知识产权 工业设计 规划设计 企业管理 项目管理 人力资源 技术咨询'),
    科研教育: labels(
      '自然科学研究 工程技术研究 社会人文研究 医学研究 职业教育 技能培训 素养培训 艺术教育 体育教育 留学教育 研究生教育 大学教育 中学教育 基础教育 幼儿教育',
    ),
    科学技术: labels(
      '集成电路 设备硬件 前端开发 后端开发 算法开发 开发测试 云服务 信息技术 大数据 人工智能 信息安全 生物工程 纳米技术 航空航天 海洋科学 能源技术 交通工程 工程技术 高端制造',
    ),
    文化艺术: labels('创意艺术 摄影艺术 时尚艺术 表演艺术 博物馆 图书馆 会议展览'),
    建筑地产: labels('地产开发 土木工程 建筑安装 园林景观 市政道路 装修装饰'),
    商务服务: labels('市场推广 电子商务 公共关系 物业运营 中介经纪'),
    金融资本: labels('银行 证券 基金 保险 拍卖 资本投资 资产运营'),
    贸易零售: labels('零售 贸易 大宗商品'),
    生活娱乐: labels('健身 餐饮 旅游 休闲 酒店 旅馆 娱乐'),
    医疗保健: labels('临床医疗 中医养生 护理服务 医疗器材 制药 美容 保健'),
    制造加工: labels('电子 电器 汽车 机械 设备 服装 食品饮料 烟草酿酒 家居家具 开采冶金'),
    农林牧渔: labels('种植业 渔业 林业 畜牧养殖业'),
    社会服务: labels('水资源 电力电网 油气能源 交通物流 生态环境'),
    公共服务: labels('公共管理 社会管理 社会团体 其它组织'),
  }),
  ZT: labels('平台问题 注册问题 资讯问题 找房问题 圈子问题 消息问题 收益问题 费用问题'),
})

import type { Page } from '@playwright/test'
import { isPublished, items } from '../../server/data/news'
import { supportersOf } from '../../server/data/newsViews'
import { people, type User } from '../../server/data/people'
import { brokerAgency } from '../../server/samples/cast'
import '../../server/samples/moneySamples'
import { top } from '../app'
import type { Visit } from '../visit'

const INFO = 'pages/mi/information'
const COMMON = 'pages/mi/common'

const [reader, agent, admin] = people as [User, User, User, ...User[]]
const rewarded = items.find((item) => item.title && supportersOf(item).length > 8)!
const work = items.find((item) => item.by === reader.id && isPublished(item))!
const tab = (name: string) => (page: Page) => top(page).getByRole('tab', { name }).first().click()
const button = (name: string) => (page: Page) => top(page).getByRole('button', { name }).first().click()

export default [
  {
    path: `${INFO}/ownHomepage`,
    query: { id: agent.id },
    shows: [
      '林晓雯 15 关注 10 粉丝 1万 热度 安居置业 企业号',
      '女 集美大学 房地产经纪人',
      '看房记得挑个傍晚再去一次，光不会说谎。 19 52 111 2766',
    ],
  },
  {
    path: `${INFO}/ownHomepage`,
    query: { id: reader.id },
    shows: ['一舟同学 13 关注 16 粉丝 2万 热度', '男 厦门大学 软件工程师', '通勤时间 642/42.8%'],
  },
  {
    path: `${INFO}/mechanismHome`,
    query: { uuid: brokerAgency.uuid },
    shows: ['安居置业 Quorvi号：QA66005001 厦门安居置业有限公司 12860', '庄永辉'],
  },
  {
    path: `${INFO}/ownCircle`,
    query: { id: brokerAgency.id, type: 1 },
    shows: ['带看实战课 成员27 1296 每周拆一次真实带看'],
  },
  {
    path: `${INFO}/ownRoom`,
    query: { id: admin.id, type: 0 },
    shows: ['101㎡ 湖滨商业街 商铺 出售 社区底商 可餐饮 687万元 68020元/m²', '新房 同安区 在售 西山云起'],
  },
  {
    path: `${INFO}/ownLink`,
    query: { id: brokerAgency.id, type: 1 },
    shows: ['降价五万没人看，降价五万零一千就有人约 朝东 早上有太阳 周末可看 270万元'],
  },
  {
    path: `${INFO}/preciationDetails/preciationDetails`,
    query: { type: '赞赏详情', uuid: rewarded.uuid, tit: rewarded.title, nick: '李牧远' },
    shows: ['搬到海边半年，我重新学会了下班 原创作者 温予安 11人认可'],
  },
  { path: `${INFO}/other` },
  { path: 'pages/mi/focusUser/user', shows: ['雨桐搬家日记 14粉丝 已关注', '姚静怡 14粉丝 互关'] },
  { path: 'pages/mi/focusUser/fans', shows: ['邱国栋 8粉丝 回关', '钟立恒 11粉丝 私信'] },
  {
    path: 'pages/mi/collection/index',
    shows: ['押金退不回来？聊天记录要这样留 2692 许知夏', '校门口的梧桐又绿了'],
  },
  {
    path: 'pages/mi/collection/index',
    steps: (page) => tab('点赞')(page).then(() => button('编辑')(page)),
    shows: ['公积金贷款和商业贷款，组合起来怎么最省 1708 蔡老师聊贷款'],
  },
  {
    path: 'pages/mi/collection/index',
    steps: tab('评论'),
    shows: ['请问可以转载到业主群吗？ 楼市观察 成交周期从四个月缩短到七十天，谁先卖掉了'],
  },
  {
    path: 'pages/mi/collection/index',
    steps: tab('举报'),
    shows: ['赖美玲 处理进度: 进行中 举报理由: 内容违规 营销广告 多次私信推销商铺。'],
  },
  { path: 'pages/mi/userReport/userReport', shows: ['赖美玲 处理进度: 进行中 举报理由: 内容违规 营销广告'] },
  { path: 'pages/mi/myDownload/myDownload2', shows: ['打开手机银行，三步查到你的房贷利率 蔡老师聊贷款 1274'] },
  {
    path: `${COMMON}/createCore`,
    shows: [
      '一舟同学 总阅读(播放)量 70931',
      '总粉丝 16',
      '总收益 21253.4₮',
      '中介说这套房“包过贷款”，我把原话记在这里，批下来再来对照。 未发布 未通过 0展现 0阅读 热度0',
      '13700展现 3425阅读 热度835',
    ],
  },
  { path: `${COMMON}/createCore`, steps: tab('定时发'), shows: ['周六去看第二十二套，希望是最后一套。 定时发布:'] },
  { path: `${COMMON}/createActivity`, shows: ['我参与的', '旧房变新家 写给十年后的小区'] },
  { path: `${COMMON}/comment`, steps: (page) => top(page).getByRole('switch').click() },
  { path: `${COMMON}/detailAllData`, as: 'admin' },
  { path: `${COMMON}/detailAllData`, as: 'admin', query: { tab: 1 }, shows: ['男 4 女 5'] },
  { path: `${COMMON}/detailAllData`, as: 'admin', query: { tab: 2 }, shows: ['累计收益 38083.8'] },
  {
    path: `${COMMON}/detailedData`,
    query: { uuid: work.id },
    shows: ['展现量 52732 阅读量 13183', '点击率 25% 互动率', '点赞量 295 转发量 53 收藏量 47 赞赏量 0'],
  },
  { path: 'pages/mi/homePage/dataAssistant', shows: ['男 9 女 7'] },
  { path: 'pages/mi/homePage/dataAssistant2' },
  { path: 'pages/mi/homePage/dataAssistant2', steps: tab('性别分布'), shows: ['56% 44% 男 9 女 7'] },
] satisfies Visit[]

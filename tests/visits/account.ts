import type { Page } from '@playwright/test'
import { versions } from '../../server/data/versions'
import { top } from '../app'
import type { Visit } from '../visit'

const tap =
  (...texts: string[]) =>
  async (page: Page) => {
    for (const text of texts) await top(page).getByText(text, { exact: true }).filter({ visible: true }).last().tap()
    await page.waitForFunction(() => document.getAnimations().every(({ playState }) => playState !== 'running'))
  }
const at = (path: string, more: Partial<Visit> = {}): Visit => ({ path: `pages/mi/${path}`, ...more })
const own = (path: string, more?: Partial<Visit>) => at(`homePage/${path}`, more)

export default [
  own('mineuser', { shows: ['一舟同学 13 关注 16 粉丝 2万 热度 Quorvi号：66817007', '男 厦门大学 软件工程师'] }),
  own('mineuser', { as: 'fresh', shows: ['未实名 用户8321 0 关注 0 粉丝 0 热度'] }),
  own('mineuser', { as: 'guest', shows: ['登录/注册 浏览收藏'] }),
  own('mineuser', {
    as: 'admin at 安居',
    shows: ['安居置业 机构证书 厦门安居置业有限公司', '周明远（明远说房） 机构管理员 店长 职务 8 关注 9 粉丝'],
  }),
  own('switchInstitution'),
  own('switchInstitution', {
    as: 'admin',
    shows: [
      '厦门安居置业有限公司 物业经纪 权限 机构管理员',
      '厦门澜湾地产开发有限公司 地产开发 权限 运营成员',
      '成员数量 3人',
    ],
  }),
  own('switchInstitution', { as: 'admin at 安居', shows: ['厦门安居置业有限公司 机构管理员 切换为“个人用户”'] }),
  at('common/houseMore', { shows: ['我的房源 收藏关注 地图找房'] }),
  at('common/houseMore', { as: 'admin at 安居', shows: ['合作房源 房源公共池', '业绩管理 财务管理 审批管理'] }),
  at('common/houseMore', { as: 'agent at 安居', query: { type: 3 } }),
  own('nocontent', { query: { noIndex: '我的购物' } }),

  own('mi', {
    shows: [
      '昵称 一舟同学 Quorvi号 66817007 简介 六年前在岛内买了小两房',
      '性别 男 生日 1991-04-12 学校 厦门大学 行业 软件工程师 兴趣 买房攻略',
    ],
  }),
  ...['昵称', '生日', '行业', '兴趣'].map((row) => own('mi', { steps: tap(row) })),
  own('setUp', { steps: (page) => page.getByLabel('青少年模式说明').tap() }),
  own('fontSize'),
  own('aboutDis'),
  own('aboutQVA'),
  own('regular/regular'),
  own('setups/moreInfos', { query: { type: '证照信息' } }),
  own('aboutDis', { steps: tap('证照信息') }),
  at('versions/versions'),
  at('versions/singleVersion', { query: { id: versions[0]!.id }, shows: ['首页新增“问道”频道'] }),

  own('security'),
  at('other/vifphonehone', { shows: ['13800000001'] }),
  at('other/vifPhoneTwo'),
  at('other/party'),
  own('Logout'),
  own('Logout', { steps: tap('我已阅读并同意', '下一步') }),
  own('Logout', { steps: tap('我已阅读并同意', '下一步', '确认放弃', '下一步', '确认') }),
  own('cancelNotice', { query: { type: 'Quorvi账号注销删除须知' } }),
  own('setups/blackList'),

  own('privacy'),
  own('privacyInfos/personalInfo'),
  own('privacyInfos/personalRecommend'),
  own('personal'),
  own('collectChecklist/information', {
    steps: tap('最近7天'),
    shows: ['13*******01', '姓名: 陈** 身份证号: 35**************00'],
  }),
  ...['processInformation', 'device', 'applicationinformation', 'contacts'].map((name) =>
    own(`collectChecklist/${name}`),
  ),
  own('pushMessage'),
  own('safeBrowsing'),
  at('controlCenter/control'),
  own('fouthcontent/all'),
  own('fouthcontent/applet'),

  own('userFeedback'),
  at('historicalFeedback/historicalFeedback', { shows: ['待受理 希望打卡可以补签一次'] }),
  own('feedbackList'),
  at('service/center'),
  at('service/center', { steps: tap('搜索内容') }),
  at('service/center', { steps: tap('如何切换到机构身份？') }),
  at('service/search'),
  at('faq/faq'),
  at('service/service'),
  { path: 'pages/home/homePage/customerService' },
  at('advert/advert'),
  at('advert/advert', { steps: tap('广告合作') }),
  at('advert/advertMain'),
] satisfies Visit[]

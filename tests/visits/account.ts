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
  own('mineuser'),
  own('mineuser', { as: 'fresh' }),
  own('mineuser', { as: 'guest' }),
  own('mineuser', { as: 'admin at 安居' }),
  own('switchInstitution'),
  own('switchInstitution', { as: 'admin' }),
  own('switchInstitution', { as: 'admin at 安居' }),
  at('common/houseMore'),
  at('common/houseMore', { as: 'admin at 安居' }),
  at('common/houseMore', { as: 'agent at 安居', query: { type: 3 } }),
  own('nocontent', { query: { noIndex: '我的购物' } }),

  own('mi'),
  ...['昵称', '生日', '行业', '兴趣'].map((row) => own('mi', { steps: tap(row) })),
  own('setUp', { steps: (page) => page.getByLabel('青少年模式说明').tap() }),
  own('fontSize'),
  own('aboutDis'),
  own('aboutQVA'),
  own('regular/regular'),
  own('setups/moreInfos', { query: { type: '证照信息' } }),
  own('aboutDis', { steps: tap('证照信息') }),
  at('versions/versions'),
  at('versions/singleVersion', { query: { id: versions[0]!.id } }),

  own('security'),
  at('other/vifphonehone'),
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
  own('collectChecklist/information', { steps: tap('最近7天') }),
  ...['processInformation', 'device', 'applicationinformation', 'contacts'].map((name) =>
    own(`collectChecklist/${name}`),
  ),
  own('pushMessage'),
  own('safeBrowsing'),
  at('controlCenter/control'),
  own('fouthcontent/all'),
  own('fouthcontent/applet'),

  own('userFeedback'),
  at('historicalFeedback/historicalFeedback'),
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

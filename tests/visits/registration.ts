import type { Page } from '@playwright/test'
import { people } from '../../server/data/people'
import { agencies } from '../../server/data/agencies'
import '../../server/samples/profileSamples'
import { top } from '../app'
import type { Visit } from '../visit'

const at = (path: string, more: Partial<Visit> = {}): Visit => ({ path: `pages/mi/${path}`, ...more })
const legacy = (path: string, more?: Partial<Visit>) => at(`certification/publish/${path}`, more)
const tap = (text: string) => async (page: Page) => {
  await top(page).getByText(text, { exact: true }).last().tap()
  await page.waitForFunction(() => document.getAnimations().every(({ playState }) => playState !== 'running'))
}
const { id, nickname, avatar, qualification } = people[1]!
/** The certificate's picture, `RZZL`, has a random address in each process, so the address known here doesn't exist on
 *  the tests' back end. The tests show the avatar instead. */
const shown = { ...qualification, RZZL: avatar, ZHMC: nickname, id }

export default [
  at('authentication/list'),
  at('authentication/qualification'),
  at('authentication/successInfo', {
    as: 'agent',
    storage: { zzrz_info: shown },
    shows: [
      '账号名称: 林晓雯 账号类型: 个人账号 资质类型: 职业资格',
      '资质名称: 房地产经纪人 资料编号: FJ2019350200418 资料期限: 2029-06-30 补充说明: 从业七年',
    ],
  }),
  at('authentication/firstStep', { as: 'fresh' }),
  at('authentication/firstStep', { shows: ['姓名: 陈一舟 证件号: 3502**********1000 已认证'] }),
  at('authentication/step2'),
  at('authentication/step3'),
  at('authentication/step4'),
  at('registration/register'),
  at('registration/register', {
    as: 'admin',
    query: { id: agencies[0]!.uuid },
    shows: [
      '厦门安居置业有限公司 91350200MA31234567 厦门市思明区湖滨南路218号一层 周明远 海峡银行湖滨支行 6222021001992048',
      '0592-5810234 安居置业 扎根湖滨十四年',
      '350200198001010014 13800000003 service1@example.com',
    ],
  }),
  at('registration/info'),
  at('certification/certification', { steps: tap('物业服务') }),
  at('certification/info'),
  at('certification/recommend_house'),
  legacy('uncertified'),
  legacy('register', { steps: tap('提交') }),
  legacy('institution'),
  legacy('audit', {
    query: { form1: { name: { value: '厦门邻里房产咨询有限公司' }, account: { head: 'seed/m3.svg' } }, rand: 0 },
  }),
  legacy('certification'),
  legacy('certification', { steps: tap('去完成') }),
  legacy('addBroker'),
  legacy('credit'),
  legacy('reviewService'),
  legacy('release'),
  legacy('releaseInfo'),
  legacy('houseSource', { steps: tap('管理') }),
] satisfies Visit[]

/** Data of the company that runs the app, such as its name, address and hotlines. The setting `VITE_OPERATOR` replaces
 *  these defaults. */
import { env, host } from './settings'

const operatorDefaults = {
  company: '厦门阔维信息科技有限公司',
  creditCode: '91350200MA00000X0Q',
  /** Agencies that withdraw money write the company an invoice with this address, the phone number and the bank
   *  account. Invoices on paper are posted to `mailingAddress`. */
  address: '福建省厦门市思明区望海路99号阔维大厦12层',
  phone: '0592-0000100',
  bank: '海峡银行厦门软件园支行',
  bankAccount: '4100000000000012345',
  mailingAddress: '福建省厦门市思明区望海路99号阔维大厦12层1206室',
  financeCentre: '财务结算中心',
  siteFiling: '闽ICP备00000000号-1',
  appFiling: '闽ICP备00000000号-2A',
  appletFiling: '闽ICP备00000000号-3X',
  securityFiling: '闽公网安备35020000000000号',
  telecomLicence: '闽B2-00000000',
  filingLookup: `${host}/h5/filing.html`,
  securityLookup: `${host}/h5/filing.html`,
  siteName: 'www.quorvi.example',
  site: `${host}/downloads/`,
  mailbox: 'service@quorvi.example',
  /** The service centre calls the first one. */
  hotlines: ['400-000-0100', '0592-0000101', '0592-0000102'],
  /** The hosted customer-service chat. `chatToken` only tells the chat which operator the user comes from, and isn't
   *  secret. */
  chatHost: host,
  chatToken: '5f0c1d9e7a3b4c68920e1f7d3a5b8c42',
  chatAgent: '1',
  nicknameBlocklist: '赌毒娼骗枪',
  shareSummary:
    'Quorvi，让专业创造价值，让知识创造财富！这里有每天更新的房产资讯和深度解读，有买房、租房、装修路上的真实经验，也有新房、二手房、租赁和商办的一手房源。',
}

export const operator: typeof operatorDefaults = { ...operatorDefaults, ...JSON.parse(env.VITE_OPERATOR ?? '{}') }

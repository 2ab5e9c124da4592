/** The fixed content of the older agency and store pages. */
import type { Project } from '@/model/project'

const paper = '/static/quorvi/sample-paper.svg'
const tower = '/static/quorvi/demo2.webp'
const estate = '/static/quorvi/demo3.webp'

export const ALL = '全部'
export const services = ['新房', '二手', '租赁', '商办']

export const sampleAgency = { name: '厦门晴川房产咨询有限公司', logo: '/static/quorvi/sample-logo.svg' }

export const sampleCertification = {
  License: paper,
  name: sampleAgency.name,
  code: '91350203MA2XQ7T95',
  person: '陈启明',
  certificate: paper,
  head: sampleAgency.logo,
  accountName: sampleAgency.name,
  accountIntrod: '让每一次安家都更简单',
  accountMailbox: sampleAgency.name,
  controllerName: '沈知遥',
  controllerCode: '350200199001010000',
  accountPhone: '13800000000',
}

export const sampleStore = {
  name: '晴川房产湖滨南路店',
  phone: '0592-5800000',
  address: '厦门市思明区湖滨南路128号',
  head: sampleAgency.logo,
  qualifications: paper,
  service: '/static/quorvi/sample-steps.svg',
  standard: { text: '买卖按成交价的1.5%收取，租赁按半个月租金收取，签约前不收取任何费用。', imgList: [paper] },
  Promotion: { text: '本月签约免收过户代办费，老客户推荐再享九折。', imgList: [tower, estate] },
}

const alike = { XSZT: '在售', LRLX: '住宅', LPMJ: '110-120', DJ: '45000' }
export const sampleProjects = [
  ['晴川湾', tower, '思明区', '滨北', '近地铁、海景、品牌房企'],
  ['云栖花园', estate, '湖里区', '五缘湾', '低密度、近公园、人车分流、精装修'],
  ['澜庭', 'seed/tower3.svg', '集美区', '杏林湾', '学区、现房、南北通透'],
].map(
  ([LPMC, LPFM, district, SSSQ, LPBQ], at) =>
    ({
      ...alike,
      id: LPMC,
      LPMC,
      LPFM,
      SSCQ: `福建省-厦门市-${district}`,
      SSSQ,
      LPBQ,
      hots: 1280 - at * 347,
    }) as Project,
)

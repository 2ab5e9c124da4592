/** The agencies that the back end starts with, and their members. */
import { agencyStatus } from '../../src/model/agency'
import type { Agency, MemberRole } from '../../src/model/user'
import { withCheckCharacter } from '../../src/utils/identityNumber'
import { identityCard, samplePaper } from './papers'
import { nextAgency, memberRow, type Member } from '../data/agencyTypes'
import { people, userOf } from '../data/people'
import { ago, pick, uuidOf } from '../data/seed'

// Brand, company, kind, industry, logo, address, place, text, members by name with their role and position.
const table: [string, string, string, string, string, string, [number, number], string, string][] = [
  [
    '安居置业',
    '厦门安居置业有限公司',
    '物业经纪',
    '房产中介',
    'm1',
    '厦门市思明区湖滨南路218号一层',
    [118.0972, 24.4751],
    '扎根湖滨十四年，十一家门店，二手房买卖、租赁与过户代办。',
    '周明远G店长 林晓雯C经纪人 谢俊豪F店长 曾婉婷H经理 庄永辉C经纪人 贺佳宁C经纪人',
  ],
  [
    '城市研究院',
    '厦门城研文化传媒有限公司',
    '资讯传媒',
    '资讯传媒',
    'm4',
    '厦门市思明区软件园二期观日路44号',
    [118.1846, 24.4838],
    '用数据和脚步记录一座城市的生长。',
    '李牧远G管理员 董书瑶H主编 郑启航C作者 余景行C作者 彭诗涵C作者',
  ],
  [
    '澜湾地产',
    '厦门澜湾地产开发有限公司',
    '地产开发',
    '房地产开发',
    'm2',
    '厦门市集美区杏林湾路368号',
    [118.0629, 24.6081],
    '十二年，九个社区，四千六百户家庭。',
    '潘少聪G管理员 叶承泽F总监 周明远C置业顾问',
  ],
  [
    '悦邻物业',
    '厦门悦邻物业服务有限公司',
    '物业运营',
    '物业服务',
    'm3',
    '厦门市同安区环城西路77号',
    [118.1504, 24.7259],
    '水电、电梯、绿化，每天巡一遍。',
    '邱国栋G管理员 卢浩然H经理',
  ],
  [
    '住宅改造所',
    '厦门住改设计工作室',
    '知识创作',
    '装修设计',
    'm5',
    '厦门市湖里区湖里大道31号',
    [118.1093, 24.5126],
    '只做旧房改造，把每一平米用到位。',
    '苏晚晴G管理员 石若曦H合伙人 邵云帆C嘉宾',
  ],
  [
    '鹭岛租客之家',
    '厦门租客之家互助中心',
    '社群团体',
    '社区服务',
    'm6',
    '厦门市湖里区枋湖东路12号',
    [118.1302, 24.5173],
    '租房避坑、合同咨询、邻里互助，公益运营。',
    '魏清清G管理员 范子昂C作者',
  ],
]

export const sampleMembers: Member[] = []

export const sampleAgencies: Agency[] = table.map(
  ([brand, name, kind, category, logo, address, [lng, lat], text, staff], at) => {
    const id = nextAgency()
    const rows = staff.split(' ').map((entry, place): Member => {
      const [, who, role, position] = /^(.+)([CFGH])(.+)$/.exec(entry) as unknown as [
        string,
        string,
        MemberRole,
        string,
      ]
      const user = people.find(({ card_name }) => card_name === who)!
      const row = memberRow(id, user, { role, ZW: position, join_time: ago(800 - at * 40 - place * 60) })
      // The sixth member hasn't handed in any papers yet.
      return place === 5 ? row : { ...row, ...samplePapers(row, name, place) }
    })
    sampleMembers.push(...rows)
    const head = userOf(rows[0]!.uid)!
    const ZZJGDM = `91350200MA3${1234567 + at * 76543}`
    const number = withCheckCharacter(`35020019800101${at}01`)
    const [front, reverse] = identityCard(`head-${id}`, {
      姓名: head.card_name,
      住址: '福建省厦门市',
      号码: number,
    }).split(',')
    return {
      id,
      uuid: uuidOf('agency', id),
      mechanism_name: name,
      mechanism_type: kind,
      PPMC: brand,
      PPJJ: text,
      avatar: `seed/${logo}.svg`,
      category,
      status: agencyStatus.open,
      is_pay: 1,
      reviewed: true,
      with_user: head.id,
      created_at: rows[0]!.join_time,
      expired_time: ago(brand === '澜湾地产' ? 12 : -240 - at * 20),
      logoff_time: null,
      business_license: samplePaper(`licence-${id}`, '营业执照', {
        名称: name,
        信用代码: ZZJGDM,
        法人: head.card_name,
        住所: address,
      }),
      ZZJGDM,
      ZZZS: samplePaper(`permit-${id}`, '行业资质证书', {
        机构名称: name,
        资质类别: category,
        证书编号: `XM${id}0${at + 1}`,
      }),
      address,
      lng,
      lat,
      phone: `0592-58${String(10234 + at * 1711)}`,
      LXYX: `service${at + 1}@example.com`,
      bank_name: pick(['海峡银行湖滨支行', '鹭江商业银行软件园支行'], at),
      bank_num: `622202100199${2048 + at * 311}`,
      porxy_book: samplePaper(`authority-${id}`, '授权委托书', {
        委托单位: name,
        受托人: head.card_name,
        委托事项: '机构账号的申请与运营',
      }),
      lp_name: head.card_name,
      lp_card_front: front,
      lp_card_reverse: reverse,
      operator_name: head.card_name,
      operator_phone: head.phone,
      operate_card: number,
      operator_card_front: front,
      operator_card_reverse: reverse,
      hots: 12860 - at * 1730,
    }
  },
)

/** Some members give the number of their identity card, others pictures of it. */
function samplePapers({ id, XM, ZW }: Member, company: string, place: number) {
  const number = `35020019900101${id}`
  return {
    YX: `member${id}@example.com`,
    SFZJ: place % 3 === 2 ? identityCard(`card-${id}`, { 姓名: XM, 住址: '福建省厦门市', 号码: number }) : number,
    ZGZJ: samplePaper(`certificate-${id}`, '从业资格证书', {
      姓名: XM,
      职务: ZW,
      从业机构: company,
      证书编号: `FJ2020${id}`,
    }),
  }
}

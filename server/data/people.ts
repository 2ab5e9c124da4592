/** The users: those that the back end starts with, and those who register. */
import type { ShownQualification, UserInfo } from '../../src/model/user'
import { testAccounts } from './testAccounts'
import { ago, chance, find, pick, stamp, uuidOf } from './seed'

export interface User extends Omit<UserInfo, 'mechanism'> {
  uuid: string
  /** Salted hash of the pay password; absent while none is set. */
  payPassword?: string
  created_at: string
}
/** The acting user; absent for a guest. */
export type Viewer = User | undefined
/** Like `Viewer`, for rights that depend on the id alone. */
export type Someone = { id: number } | undefined

/** Users who gave their sex only at registration, to get suitable content. Nobody else sees it. */
export const privateSex = new WeakSet<User>()
export const shownSex = (one: User) => (privateSex.has(one) ? 0 : one.sex)

/** Uploads are stored by key, avatars by address. */
export const addressOf = (key: string) => (/^(https?:)?\//.test(key) ? key : `/oss/${key}`)

// Name, nickname, sex, avatar, birthday, district, school, profession, introduction.
const table = `
陈一舟|一舟同学|1|f3|1991-04-12|思明区|厦门大学|软件工程师|六年前在岛内买了小两房，今年准备换三房。看房笔记随手写。
林晓雯||2|f2|1993-09-03|思明区|集美大学|经纪人|安居置业湖滨店。只带看自己愿意住的房子。
周明远|明远说房|1|f1|1986-01-22|思明区|集美大学|店长|做了十四年二手房，讲讲合同里没写的事。
用户8321||0|f7||||||
沈嘉禾||2|f8|1988-11-30|集美区|福建师范大学|小学教师|
小满同学||1|f7-2|2011-05-21|湖里区||学生|画画、拼积木，长大想当建筑师。
李牧远||1|f9|1979-07-08|思明区|厦门大学|房产评论员|写了二十年楼市，只信成交单。
苏晚晴|晚晴的家|2|f4|1990-02-17|湖里区|福州大学|室内设计师|小户型爱好者，做过七十一套九十平以下的家。
郑启航|启航看地铁|1|f5|1989-06-25|集美区|华侨大学|城市规划师|地铁修到哪儿，我走到哪儿。
许知夏||2|f6|1994-08-14|思明区|厦门大学|律师|专做房屋买卖和租赁纠纷，合同发我看看。
黄志诚|老黄验房|1|f9-2|1975-03-19|海沧区||验房师|一把空鼓锤，验过两千多套新房。
吴思琪||2|f10|1996-12-05|湖里区|华侨大学|新媒体编辑|一个人住也要好好吃饭。
蔡文博|蔡老师聊贷款|1|f1-3|1984-10-11|思明区|厦门大学|银行客户经理|把月供算明白，再谈喜欢不喜欢。
曾婉婷||2|f8-2|1992-05-28|海沧区|集美大学|经纪人|海沧湾片区，钥匙房多，随时看。
叶承泽||1|f7-4|1995-01-09|翔安区|华侨大学|建筑师|画图的人，也爱逛别人画的小区。
江雨桐|雨桐搬家日记|2|f2-4|1997-07-16|集美区|福州大学|插画师|五年搬了七次家，整理出一套打包法。
罗建平||1|f5-3|1964-09-27|同安区|集美大学|退休教师|陪女儿看房，顺便学会了看图纸。
傅欣然||2|f10-3|1998-03-04|思明区|厦门大学|产品经理|记录第一套房子从毛坯到入住。
谢俊豪||1|f3-2|1990-11-18|湖里区|厦门理工学院|经纪人|五缘湾、高林片区。不催单，慢慢挑。
方梦瑶|梦瑶家的阳台|2|f4-3|1993-06-07|海沧区|福建农林大学|园艺师|六平米阳台，四季有花。
邱国栋||1|f9-4|1968-02-13|同安区|集美大学|物业经理|管过五个小区，电梯和水箱是头等大事。
彭诗涵||2|f6-3|1995-10-22|思明区|厦门大学|记者|跑城建口，问得多，写得慢。
卢浩然||1|f7-5|1992-12-31|翔安区|福州大学|工程监理|工地上的事，能讲的都讲。
戴语嫣||2|f8-4|1991-08-08|湖里区|集美大学|会计|税费这道题，我替大家先算一遍。
洪世杰|杰哥带你逛商铺|1|f1-5|1983-05-15|思明区|华侨大学|商业地产顾问|一铺养三代是老话，先看人流再说。
姚静怡||2|f2-6|1989-01-26|集美区|福建师范大学|中学教师|学区房的问题，先问清楚划片再付定金。
范子昂||1|f3-5|1999-04-03|集美区|集美大学|研究生|合租第三年，室友换了五个。
石若曦|住宅改造所|2|m5|1994-02-20|海沧区|福州大学|软装设计师|灯光对了，家就对了一半。
余景行|楼市观察|1|f5-5|1987-07-29|湖里区|厦门大学|数据分析师|每月整理一次网签数据，欢迎挑错。
贺佳宁||2|f4-5|1996-09-12|翔安区|厦门理工学院|经纪人|翔安新城，刚需首套找我聊。
温予安||1|f7-1|1985-03-23|思明区|集美大学|摄影师|拍房子，也拍住在里面的人。
赖美玲||2|f6-5|1970-06-18|同安区||个体经营者|两间老店面，收了二十年租。
邵云帆||1|f3-4|1993-10-30|海沧区|集美大学|暖通工程师|地暖、新风、中央空调，踩过的坑都在这儿。
唐可心||2|f8-5|2000-01-14|湖里区|福建医科大学|护士|下夜班路过的楼，都想进去看看。
庄永辉||1|f1-2|1976-12-09|思明区||经纪人|湖滨南路老店，街坊介绍街坊。
董书瑶|城市研究院|2|m4|1990-04-25|思明区|厦门大学|编辑|城市研究院专栏编辑，约稿请私信。
潘少聪||1|f5-2|1988-08-19|集美区|华侨大学|置业顾问|澜湾地产集美项目，沙盘我能讲四十分钟。
颜如玉||2|f10-2|1987-05-02|海沧区|福建师范大学|家庭主妇|二宝妈妈，三代同住，收纳是刚需。
钟立恒||1|f9-1|1981-11-11|翔安区|福州大学|工程师|电梯加装攻略整理者，我们楼成功了。
魏清清|租客之家|2|m6|1997-02-28|思明区|厦门理工学院|租房规划师|帮两百多位朋友找到了离公司不超过四十分钟的房子。`

/** Users without a profile. Most sample texts fit them. */
const nicknames = `
海风很大 住在七楼 一碗沙茶面 不加班的周三 橘子汽水 半糖去冰 老厝边 阿May 木棉开了 月亮是圆的
小陈同学 骑车去海边 三花猫的铲屎官 晚饭吃什么 南普陀的风 林夏 土笋冻爱好者 早起的鸟 八市买菜人 Eason
窗边的绿萝 爱喝茶的老吴 周末去爬山 糯米团子 阿泽 十里蓝山 慢慢来 听说要下雨 花生汤加蛋 阿雅
住在隔壁 大橘为重 沙坡尾散步 雨天不出门 小林在路上 芒果树下 一只拖鞋 今天也很好 路过的云 二楼听雨
山茶花 老杨 半山半海 阿珍 不吃香菜 番薯粥 七里香 夜里有风 阿凯 五月 三角梅 小赵不熬夜`

const interests = [
  '买房攻略',
  '装修设计',
  '楼市政策',
  '租房生活',
  '学区教育',
  '房贷理财',
  '城市规划',
  '家居好物',
  '法律维权',
  '商铺投资',
]

export const people: User[] = table
  .trim()
  .split('\n')
  .concat(
    nicknames
      .trim()
      .split(/\s/)
      .map((name, at) => `${name}||0|f${1 + (at % 10)}-${1 + (at % 5)}||||||`),
  )
  .map((line, at) => {
    const [name, nickname, sex, face, birthday, district, school, profession, introduction] = line.split(
      '|',
    ) as string[]
    const id = 1001 + at
    const hasProfile = birthday !== ''
    return {
      id,
      uuid: uuidOf('user', id),
      u_number: String(66810000 + id * 7),
      nickname: nickname || name!,
      avatar: addressOf(`seed/${face}.svg`),
      phone: testAccounts[at]?.phone ?? String(13950100000 + at * 1237),
      sex: Number(sex),
      age: hasProfile ? String(new Date().getFullYear() - Number(birthday!.slice(0, 4))) : '',
      birthday: birthday!,
      introduction: introduction!,
      background: hasProfile
        ? `seed/${pick(['river1', 'river3', 'park', 'street', 'river2', 'tower2'], at)}-${at % 6}w.svg`
        : '',
      addres: district ? `福建省-厦门市-${district}` : '',
      school: school!,
      profession: profession!,
      interest: hasProfile ? [0, 1, 2, 3, 4].map((step) => pick(interests, at + step)).join('、') : '',
      watermark: at === 1 ? 1 : 0,
      comment_user: 0,
      comment_notify: 0,
      open_black_word: 0,
      black_word: '',
      certified: hasProfile && at !== 5 ? { type: '身份证', card_name: name } : undefined,
      card_name: hasProfile && at !== 5 ? name : '',
      card_number: hasProfile && at !== 5 ? `3502**********${1000 + ((at * 373) % 9000)}` : '',
      qualification: null,
      is_member: at % 9 === 2 ? 1 : 0,
      is_youth_mode: at === 5 ? 1 : 0,
      logoff_time: at === 4 ? ago(2) : null,
      wechat: 0,
      alipay: 0,
      qq: 0,
      apple: 0,
      ip_city: hasProfile ? '福建-厦门' : pick(['福建-厦门', '福建-泉州', '福建-厦门', '浙江-杭州', '福建-漳州'], at),
      created_at: ago(900 - at * 9),
    }
  })

export const userOf = (key: unknown) => find(people, key)
/** A deactivated account leaves an empty record. */
export const isGone = ({ phone }: User) => !phone
export const GONE = '对方已注销账号'

/** Only its owner sees the certificate's picture, number and expiry. */
export function qualificationFor({ id, qualification }: User, viewer?: User): ShownQualification | null {
  if (!qualification || viewer?.id === id) return qualification ?? null
  const { ZHMC, ZHLX, ZZLX, ZZMC, BCSM } = qualification
  return { ZHMC, ZHLX, ZZLX, ZZMC, BCSM }
}

/** Makes the id from the phone number. A restart deletes new accounts, but phones keep unsent texts under the ids of
 *  their users. A user who registers again with the same number finds these texts, and no other user does. */
function newIdOf(phone: string): number {
  let id = 10_000 + chance(Number(phone), 1, 1_000_000)
  while (userOf(id)) id++
  return id
}

export function createUser(phone: string): User {
  const id = newIdOf(phone)
  const u_number = String(66810000 + id * 7)
  const user: User = {
    id,
    uuid: uuidOf('user', id),
    u_number,
    // This name is public, so it isn't made from the phone number.
    nickname: `用户${u_number.slice(-4)}`,
    avatar: addressOf(`seed/f${1 + (id % 10)}-${id % 6}.svg`),
    phone,
    sex: 0,
    interest: '',
    watermark: 0,
    comment_user: 0,
    comment_notify: 0,
    open_black_word: 0,
    black_word: '',
    is_member: 0,
    is_youth_mode: 0,
    logoff_time: null,
    wechat: 0,
    alipay: 0,
    qq: 0,
    apple: 0,
    ip_city: '福建-厦门',
    created_at: stamp(),
  }
  people.push(user)
  return user
}

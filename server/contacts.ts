/** The sample address book of the phone. Some of its people use the app. */
import { Hono } from 'hono'
import { people } from './data/people'
import { refuse } from './refusal'
import { sessionOf } from './sessions'

const others =
  '阿豪师傅 白晓芸 蔡志明 陈阿姨 戴文博 方婷 高健 郭雨桐 何律师 江海燕 柯师傅(装修) 黎思远 林姐 罗教练 马骁 欧阳倩 潘志强 秦朗 沈佳怡 苏打 唐老师 王叔叔 吴小雨 谢安琪 杨帆 张师傅(搬家) 赵敏 郑凯 周末 Amy'
const book = [
  ...people.slice(0, 6).map(({ nickname, card_name, phone }) => ({ name: card_name || nickname, numbers: [phone] })),
  ...others.split(' ').map((name, at) => ({
    name,
    numbers: [
      `139 ${String(5920 + at * 37)} ${String(1206 + at * 211).padStart(4, '0')}`,
      ...(at % 7 ? [] : ['0592-5180' + (100 + at)]),
    ],
  })),
  { name: '', numbers: ['139 5920 0417'] },
  { name: '楼下便利店', numbers: [] },
  { name: '12580', numbers: ['0592-5180999'] },
].map(({ name, numbers }) => ({ displayName: name, phoneNumbers: numbers.map((value) => ({ value })) }))

export const contacts = new Hono()

contacts.get('/_platform/contacts', (context) =>
  context.json(sessionOf(context.req.header('authorization')) ? book : refuse(401, '请先登录')),
)

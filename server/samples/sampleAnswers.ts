/** The answers on the sample page `redact/askAnswer/replyList`. The app requests them without the user's credential,
 *  since `VITE_SAMPLE_ANSWERS_URL` may lead to another server. */
import { Hono } from 'hono'
import type { SampleAnswer } from '../../src/model/publish'
import { addressOf, people } from '../data/people'
import { ago, chance } from '../data/seed'

/**
 * Each picture string holds file names separated by spaces and without their extension. 'living1-1
 * kitchen-2 street-3' becomes three addresses, the first for `seed/living1-1.svg`.
 */
const answers: [text: string, layout: SampleAnswer['many_sum'], pictures: string][] = [
  ['先把通勤试一遍。挑一个工作日的早高峰，从小区门口走到工位，再决定要不要看第二次。', 1, 'metro-2w'],
  [
    '我们最后选了老小区的三楼。房龄大一些，可是得房率高，楼下就是菜市场，住了两年没后悔。',
    2,
    'living1-1 kitchen-2 street-3',
  ],
  ['拍了一段从大门走到单元楼的视频，大家感受一下楼间距。', 3, 'estate-1w'],
  ['月供别超过家庭收入的四成，再留出半年的生活费。算清楚这两个数，范围自然就小了。', 1, 'river1-2w'],
  ['雨天去看一次，晚上再去看一次。渗水、噪音、停车，这三样晴天的下午都看不出来。', 2, 'tower1-2 park-1 bedroom1-3'],
  [
    '小户型先看动线再看面积。这是我家改造后的样子，六十八平住四口人也不挤。',
    2,
    'living2-1 dining-2 bedroom2-1 kitchen-4 living3-2 bedroom1-1',
  ],
  ['样板间的家具都是缩小过的，带一把卷尺去，视频里有对比。', 3, 'living3-4w'],
  ['物业比想象中重要。看看电梯里的年检标志和地下车库的灯，就知道管得怎么样。', 1, 'tower3-1w'],
]

/**
 * The list is built once, when the module loads, so every request gets the same people, dates and
 * counts until the server restarts.
 */
const list = answers.map(([title, many_sum, pictures], at): SampleAnswer => {
  // Takes every third person from index 6. The eight answers use 6, 9, up to 27, so `people` needs
  // at least 28 entries. With fewer, the destructuring would throw while the module loads.
  const { nickname, avatar } = people[6 + at * 3]!
  return {
    nickname,
    avatar,
    day_date: ago(at + 0.4).slice(0, 16),
    is_follow: at % 3 === 1,
    title,
    image: pictures.split(' ').map((name) => addressOf(`seed/${name}.svg`)),
    many_sum,
    share_sum: 3 + chance(at, 1, 40),
    comment_sum: 5 + chance(at, 2, 90),
    up_sum: 20 + chance(at, 3, 400),
  }
})

export const sampleAnswers = new Hono().get('/samples/answers', (context) => context.json({ data: list }))

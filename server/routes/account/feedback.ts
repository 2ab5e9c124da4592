/** What users tell the operator. */
import * as user from '../../../src/api/user'
import type { Feedback, FeedbackEntry } from '../../../src/model/user'
import { lengthOf } from '../../../src/utils/written'
import { answer, refuse } from '../../answers'
import { ownOf } from '../../data/ownRights'
import { people } from '../../data/people'
import { ago, sequence, stamp } from '../../data/seed'
import { done } from '../../lists'

const nextId = sequence(26_001)

const earlier: [theme: string, content: string, days: number, status: number][] = [
  ['找房问题', '地图找房缩小之后，小区名字会叠在一起，不太好点。', 2.3, 0],
  ['圈子问题', '希望打卡可以补签一次，出差那天忘了，连续记录就断了。', 16.6, 1],
  ['资讯问题', '长文章读到一半退出，再进来又要从头找，能记住位置就好了。', 41.2, 1],
]

/** Latest first. */
const feedback: (FeedbackEntry & Partial<Feedback> & { by: number })[] = earlier.map(
  ([theme, content, days, status]) => ({
    id: nextId(),
    by: people[0]!.id,
    theme,
    content,
    created_at: ago(days),
    status,
  }),
)

answer(user.subFeedBack, (ask) => {
  const by = ask.user().id
  const theme = ask.text('theme').trim() || refuse(422, '请选择主题')
  const content = ask.text('content').trim() || refuse(422, '请填写内容描述')
  if (lengthOf(content) > 300) refuse(422, '内容描述不能超过300个字')
  const [content_img, name, phone] = [ask.text('content_img'), ask.text('name'), ask.text('phone')]
  feedback.unshift({ id: nextId(), by, theme, content, content_img, name, phone, created_at: stamp(), status: 0 })
  return done
})

answer(user.feedbackList, (ask) => {
  const me = ask.user()
  return { ...done, list: ownOf(me, feedback).map(({ by: _, ...entry }) => entry) }
})

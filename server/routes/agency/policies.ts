/** The articles that members write for their agency. */
import * as broker from '../../../src/api/broker'
import { answer, refuse } from '../../answers'
import { policies } from '../../data/agencies'
import { textUpTo } from '../../fields'
import { actingAgency } from '../../identity'
import { done, paged } from '../../lists'

answer(broker.policyList, (ask) => {
  ask.user()
  return paged(
    ask,
    policies.filter((one) => one.with_mechanism === actingAgency(ask)),
  )
})

answer(broker.uploadPolicy, (ask) => {
  ask.user()
  const with_mechanism = actingAgency(ask) || refuse(403, '请先切换到机构身份')
  const [title, detail] = [ask.text('title').trim(), ask.longText('detail').trim()]
  if (!title || !detail) refuse(422, '请填写标题和内容')
  const cover = ask.text('cover') || refuse(422, '封面不能为空')
  const link = textUpTo(4000)(ask.arg.link ?? '')
  policies.unshift({ title, detail, cover, link, file: ask.text('file'), with_mechanism })
  return done
})

import { post } from '../../../src/api/endpoint'
import * as user from '../../../src/api/user'
import { answer, refuse } from '../../answers'
import { ownRecord } from '../../identity'
import { ok } from '../../lists'
import { issue, renewable, tokenOf } from '../../sessions'

answer(user.getAppUserInfo, (ask) => {
  ask.user()
  return { ...ok(ownRecord(ask.session!)), pop_up_reminder: '' }
})

answer(post.path('/user/auth/token'), (ask) => {
  const session = renewable(ask.authorization)
  if (!session) refuse(401, '登录已过期')
  return ok({ token: issue(session, tokenOf(ask.authorization)).token })
})

import { post } from '../../../src/api/endpoint'
import * as user from '../../../src/api/user'
import { answer, refuse } from '../../answers'
import { ok } from '../../lists'
import { issue, renewable, tokenOf } from '../../sessions'
import { ownRecord } from './login'

answer(user.getAppUserInfo, (ask) => ({ ...ok(ownRecord(ask.user())), pop_up_reminder: '' }))

answer(post.path('/user/auth/token'), (ask) => {
  const session = renewable(ask.authorization)
  if (!session) refuse(401, '登录已过期')
  return ok({ token: issue(session, tokenOf(ask.authorization)).token })
})

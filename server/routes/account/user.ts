import { post } from '../../../src/api/endpoint'
import * as user from '../../../src/api/user'
import { answer } from '../../answers'
import { ownRecord } from '../../identity'
import { ok } from '../../lists'
import { issueCredential, tokenOf } from '../../sessions'

answer(user.getAppUserInfo, (ask) => {
  ask.user()
  return { ...ok(ownRecord(ask.session!)), pop_up_reminder: '' }
})

answer(
  post.path('/user/auth/token'),
  (ask) => {
    ask.user()
    return ok({ token: issueCredential(ask.session!, tokenOf(ask.authorization)).token })
  },
  { renewing: true },
)

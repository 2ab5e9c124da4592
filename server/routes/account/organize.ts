import * as organize from '../../../src/api/organize'
import * as user from '../../../src/api/user'
import { answer, refuse, type Ask } from '../../answers'
import { membershipsOf } from '../../data/agencyViews'
import { ownRecord } from '../../identity'
import { done, ok } from '../../lists'
import { endSession, issueCredential, tokenOf } from '../../sessions'

answer(organize.getOrganizeList, (ask) => ok(membershipsOf(ask.user())))

answer(organize.changeOrganize, (ask) => {
  const me = ask.user()
  const key = ask.text('mechanism')
  const membership = membershipsOf(me).find((one) => one.uuid === key || one.mechanism.uuid === key)
  if (!membership) refuse(403, '你不是该机构的成员')
  ask.session!.membership = membership.uuid
  return { ...done, token: issueCredential(ask.session!, tokenOf(ask.authorization)).token }
})

/** Returns a new token. With the header `x-identity: current` the user goes on acting for the same agency. Without the
 *  header, the user acts as a private person again. */
answer([user.getAuth, organize.changeOrganize2], (ask: Ask) => {
  ask.user()
  if (ask.text('x-identity') !== 'current') delete ask.session!.membership
  const { token, token_type } = issueCredential(ask.session!, tokenOf(ask.authorization))
  return { ...ok(ownRecord(ask.session!)), token: { token, token_type } }
})

answer(
  user.exitLogin,
  (ask) => {
    if (ask.session) endSession(ask.session)
    return done
  },
  { renewing: true },
)

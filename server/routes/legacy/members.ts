/** The older operations for joining a circle, and for its members. */
import * as newer from '../../../src/api/circle'
import * as user from '../../../src/api/user'
import { circleRole } from '../../../src/model/circle'
import { alias, answer, forwardTo, refuse, type Ask } from '../../answers'
import { listedIn, hiddenMembers } from '../../data/circlePosts'
import { clubs, membershipIn, formerMemberships, memberOf, memberships, membersOf } from '../../data/circles'
import { mayRename } from '../../data/circleRights'
import type { Club, Membership } from '../../data/circleTypes'
import { showMembership } from '../../data/circleViews'
import type { User } from '../../data/people'
import { same } from '../../data/seed'
import { done, ok, paged } from '../../lists'
import { acceptInvitation, renameCard } from '../circle/members'
import { needMember, wholeList } from '../circle/access'
import { needCircle, renamedArguments } from './arguments'
import { showCircle, showPost } from './views'

answer(user.inviteJoin, (ask) => {
  acceptInvitation(ask.user(), { uuid: ask.text('uuid'), circle: ask.text('circle'), role: ask.number('role') })
  return done
})

function joined(ask: Ask): Club {
  const one = needCircle(ask)
  needMember(ask, one)
  return one
}
const card = (ask: Ask, id: string) => membershipIn(joined(ask).id, id) ?? refuse(404, '成员不存在')
answer(user.getCircleUser, (ask) => {
  const { name, uid } = card(ask, ask.text('user'))
  return ok({ nickname: name, with_user: uid })
})
answer([user.updateCircleUsers, user.circleUpdate], (ask) => {
  const row = card(ask, ask.text('user'))
  if (!mayRename(row, ask.user())) refuse(403, '只能修改自己的名片')
  return renameCard(row, ask.text('nickname'))
})
answer(user.footprint, (ask) => {
  const one = needCircle(ask)
  const list = listedIn(one, ask.me).filter((post) => same(post.by, ask.text('userId')) && !post.anonymous)
  return paged(wholeList(ask), list, (post) => showPost(post, ask.me))
})
const hiddenFrom = (me: User) => [...memberships, ...formerMemberships].filter(({ id }) => hiddenMembers.has(me, id))
answer(user.shieldList, (ask) => {
  const [me, one] = [ask.user(), needCircle(ask)]
  return ok(
    hiddenFrom(me)
      .filter(({ club }) => club === one.id)
      .map(showMembership(me)),
  )
})

const circlesWith = (ask: Ask, fitting: Membership[]) =>
  ok(
    clubs.flatMap((one) => {
      const rows = fitting.filter(({ club }) => club === one.id)
      return rows.length ? [{ circle: showCircle(one, ask.me), user: rows.map(showMembership(ask.me)) }] : []
    }),
  )
answer(user.circleShieldList, (ask) => circlesWith(ask, hiddenFrom(ask.user())))
answer(user.circleBlockList, (ask) => {
  const me = ask.user()
  const isMine = ({ club }: Membership) => {
    const role = memberOf(me, club)?.role
    return role === circleRole.owner || role === circleRole.admin
  }
  return circlesWith(
    ask,
    memberships.filter((row) => row.banned && isMine(row)),
  )
})
answer(user.circleUserList, (ask) => paged(ask, membersOf(joined(ask)), showMembership(ask.me)))

alias(user.joinCircle, newer.circleJoin, renamedArguments({}))
alias(user.quitCircle, newer.circleExit, renamedArguments({}))
alias(user.invite, newer.circleInvite, renamedArguments({}))
alias(user.circleExpireList, newer.circleUnrenewalList, renamedArguments({}))
alias(user.circleUnblock, newer.circleBlackCancel, renamedArguments({ user: 'uid' }))
alias(user.circleUnperate, newer.circleShieldCancel, renamedArguments({ id: 'circles_user_id' }))

answer(user.updateCircleUser, (ask) =>
  forwardTo(
    ask.number('role') === circleRole.admin ? newer.circleAdmin : newer.circleAdminCancel,
    ask,
    renamedArguments({ user: 'uid' })(ask),
  ),
)

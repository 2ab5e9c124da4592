/** The older operations for clock-in challenges. */
import * as newer from '../../../src/api/circle'
import * as user from '../../../src/api/user'
import { alias, answer, refuse } from '../../answers'
import { challenges } from '../../data/circlePosts'
import { memberOf } from '../../data/circles'
import type { Challenge } from '../../data/circleTypes'
import { rulesFor } from '../../data/circleViews'
import { done, ok } from '../../lists'
import type { Viewer } from '../../data/people'
import { needChallenge } from '../circle/posts'
import { needCircle, renamedArguments } from './arguments'

const showClock = (me: Viewer) => (clock: Challenge) => ({
  id: clock.id,
  title: clock.title,
  days: clock.total_days,
  rules: rulesFor(clock, me),
})
answer(user.checkInList, (ask) => {
  const one = needCircle(ask)
  return ok(challenges.filter(({ club }) => club === one.id).map(showClock(ask.me)))
})
answer(user.incheck, (ask) => ok(showClock(ask.me)(needChallenge(ask.text('check')))))
answer(user.signcheck, (ask) => {
  const clock = needChallenge(ask.text('check'))
  if (!memberOf(ask.user(), clock.club)) refuse(403, '加入圈子后才能参加打卡')
  return done
})

alias(user.checkIn, newer.circleClockCreate, renamedArguments({ rules: 'description', days: 'total_days' }))
alias(user.checkcheck, user.incheck)

/** The user's own profile and settings. */
import * as user from '../../../src/api/user'
import type { Profile } from '../../../src/model/user'
import { isOn } from '../../../src/utils/flags'
import { answer, type Ask } from '../../answers'
import { constants } from '../../data/choices'
import { wordsIn } from '../../data/commentRules'
import { addressOf, privateSex } from '../../data/people'
import { checked, each, nicknameText, oneOf, text, textUpTo } from '../../fields'
import { ownRecord } from '../../identity'
import { done, ok } from '../../lists'
import { bindPhone } from '../../sessions'

const upTo = (length: number) => textUpTo(length, '填写的内容过长或不正确')
const flag = (value: unknown): 0 | 1 => (isOn(value) ? 1 : 0)

const profile = {
  nickname: nicknameText,
  ...each(text, 'avatar', 'age', 'birthday', 'background'),
  ...each(oneOf(0, 1, 2), 'comment_user', 'comment_notify'),
  // An empty value undoes the choice of a new user.
  sex: (value: unknown) => (value === '' ? 0 : oneOf(0, 1, 2)(value)),
  ...each(flag, 'watermark', 'open_black_word'),
  introduction: upTo(200),
  black_word: checked(upTo(200), (typed) => wordsIn(typed).length <= 10, '最多可设置10个禁评词'),
  profession: upTo(40),
  addres: upTo(60),
  school: upTo(70),
  interest: upTo(400),
} satisfies Record<keyof Profile, unknown>

answer([user.useredit, user.unauthorizeds, user.updateUser], (ask: Ask) => {
  const me = ask.user()
  const changes: Partial<Profile> = ask.fields(profile)
  if (changes.avatar) changes.avatar = addressOf(changes.avatar)
  Object.assign(me, changes)
  // The form for new users asks for the sex only to recommend content, so other users don't see it. They see the sex
  // that is set on the profile page. Only the form for new users sends `age`, too.
  if ('sex' in changes) privateSex['age' in changes ? 'add' : 'delete'](me)
  // Shows this user's push notifications on the phone with the push id `clientid`.
  bindPhone(ask.session!, ask.text('clientid'))
  return { ...done, ...ownRecord(ask.session!) }
})

answer(user.updateUserMode, (ask) => {
  ask.user().is_youth_mode = ask.number('type') === 1 ? 1 : 0
  return done
})

answer(user.interestList, () => ok(constants.interest!.map(({ title }) => ({ name: title }))))

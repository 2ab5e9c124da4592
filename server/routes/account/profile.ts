/** The own profile and the switches that belong to it. */
import * as user from '../../../src/api/user'
import type { Profile } from '../../../src/model/user'
import { answer, refuse } from '../../answers'
import { constants } from '../../data/choices'
import { addressOf } from '../../data/people'
import { ownRecord } from '../../identity'
import { done, ok } from '../../lists'

type Check = (value: string) => boolean
const any: Check = () => true
const upTo =
  (length: number): Check =>
  (value) =>
    value.length <= length
const code =
  (last: number): Check =>
  (value) =>
    Number(value) >= 0 && Number(value) <= last

/** What a user may change about himself; the call ignores everything else. */
const profile: Record<keyof Profile, Check> = {
  nickname: (value) => value.trim().length > 0 && value.length <= 20,
  avatar: any,
  sex: code(2),
  age: any,
  birthday: any,
  introduction: upTo(200),
  background: any,
  addres: upTo(60),
  school: upTo(70),
  profession: upTo(40),
  interest: upTo(400),
  watermark: any,
  comment_user: code(2),
  comment_notify: code(2),
  open_black_word: any,
  black_word: upTo(200),
}

answer(user.useredit, (ask) => {
  const me = ask.user()
  const wanted = Object.keys(profile).filter((name) => ask.arg[name] !== undefined) as (keyof Profile)[]
  const wrong = wanted.find((name) => !profile[name](ask.text(name)))
  if (wrong) refuse(422, wrong === 'nickname' ? '昵称应为1到20个字' : '填写的内容过长或不正确')
  const changes = Object.fromEntries(wanted.map((name) => [name, ask.arg[name]])) as Partial<Profile>
  if (changes.avatar) changes.avatar = addressOf(changes.avatar)
  Object.assign(me, changes)
  return { ...done, ...ownRecord(ask.session!) }
})

answer(user.updateUserMode, (ask) => {
  ask.user().is_youth_mode = ask.number('type') === 1 ? 1 : 0
  return done
})
answer(user.interestList, () => ok(constants.interest!.map(({ title }) => ({ name: title }))))

/*
 * Tests friend requests, the address book and the search for people by calling the API as demo
 * accounts. `as(n)` acts for `people[n - 1]`, so account 31 is `people[30]`. Each test has
 * accounts of its own, which keeps the requests of one out of the lists that another checks.
 */
import { expect, it } from 'vitest'
import * as lookup from '../../../src/api/lookup'
import * as user from '../../../src/api/user'
import { as } from '../../as'
import { askFriend } from '../../data/groups'
import { people } from '../../data/people'

it('makes two users friends when both have sent a request', async () => {
  const reader = as(1)
  const friends = async () => (await reader(user.mobileContacts)).body.list.map(({ im_user_id }) => im_user_id)
  const { id } = people[15]!
  expect(await friends()).not.toContain(id)
  // One call is enough only because the data already hold a request from `people[15]`. Otherwise
  // this would just store a new request, and the contacts would stay the same.
  await reader(user.addFriends, { uuid: id } as never)
  expect(await friends()).toContain(id)
})

it('accepts only the chosen friend request, and only as its recipient', async () => {
  const [asked, first, second] = [as(31), as(32), as(33)]
  const to = { uuid: people[30]!.id } as never
  for (const call of [first, second]) await call(user.addFriends, to)
  const requests = (await asked(user.newFriends)).body.list
  expect(requests.map(({ u_name, name, is_agree }) => [u_name, name, is_agree])).toEqual(
    [32, 31].map((at) => [people[at]!.nickname, people[30]!.nickname, 0]),
  )
  // The newest request comes first, so index 1 is the one from account 32.
  const request_id = requests[1]!.id
  // The sender finds the request but may not accept it. Account 33 has no part in it, so for that
  // account it doesn't exist.
  expect((await first(user.acceptFriends, { request_id })).status).toBe(403)
  expect((await second(user.acceptFriends, { request_id })).status).toBe(404)
  await asked(user.acceptFriends, { request_id })
  for (const [call, friends] of [
    [asked, [people[31]!.id]],
    [first, [people[30]!.id]],
    [second, []],
  ] as const)
    expect((await call(user.mobileContacts)).body.list.map(({ im_user_id }) => im_user_id)).toEqual(friends)
})

it('tells a new account no owners of phone numbers, neither by contacts nor by many searches', async () => {
  const stranger = as(9)
  const book = people.slice(0, 50).map(({ phone }) => ({ name: '某人', phone }))
  await stranger(user.importMail, { list: book })
  const found = async () => (await stranger(user.mailList)).body.list.filter((entry) => entry.user)
  expect(await found()).toEqual([])
  askFriend(people[8]!, people[2]!, 1)
  expect(await found()).toMatchObject([{ phone: people[2]!.phone, user: { id: people[2]!.id } }])

  const look = async (phone: string) => (await stranger(lookup.getPhoneUserInfo, { phone })).status
  // These are 199 different numbers. Below, the first is a repeat, the phone of `people[2]` is the
  // 200th, the nickname is free, and 13700000300 is one too many.
  for (let n = 100; n < 299; n++) expect(await look(`13700000${n}`)).toBe(200)
  // The limit is 200 phone numbers a day, over all searches together. A repeated number or a nickname doesn't count.
  const searches = ['13700000100', people[2]!.phone, people[2]!.nickname, '13700000300'].map(
    async (keyword) => (await stranger(user.searchUser, { keyword })).status,
  )
  expect(await Promise.all(searches)).toEqual([200, 200, 200, 429])
  const { id, phone } = people[3]!
  // A search by id leaves the phone empty, even if the right number is sent along.
  const { body } = await stranger(user.searchUserId, { byid: id, keyword: phone } as never)
  expect(body.list).toMatchObject([{ id, phone: '' }])
  expect([await look(people[2]!.phone), await look('13700000301')]).toEqual([200, 429])
})

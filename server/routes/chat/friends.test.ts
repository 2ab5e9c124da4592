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
  await reader(user.addFriends, { uuid: id } as never)
  expect(await friends()).toContain(id)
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
  for (let n = 100; n < 299; n++) expect(await look(`13700000${n}`)).toBe(200)
  // The limit is 200 phone numbers a day, over all searches together. A repeated number or a nickname doesn't count.
  const searches = ['13700000100', people[2]!.phone, people[2]!.nickname, '13700000300'].map(
    async (keyword) => (await stranger(user.searchUser, { keyword })).status,
  )
  expect(await Promise.all(searches)).toEqual([200, 200, 200, 429])
  const { id, phone } = people[3]!
  const { body } = await stranger(user.searchUserId, { byid: id, keyword: phone } as never)
  expect(body.list).toMatchObject([{ id, phone: '' }])
  expect([await look(people[2]!.phone), await look('13700000301')]).toEqual([200, 429])
})

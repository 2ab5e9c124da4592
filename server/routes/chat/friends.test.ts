import { expect, it } from 'vitest'
import * as user from '../../../src/api/user'
import { as } from '../../as'
import { people } from '../../data/people'

it('makes friends of two who have asked each other', async () => {
  const reader = as(1)
  const friends = async () => (await reader(user.mobileContacts)).body.list.map(({ im_user_id }) => im_user_id)
  const { id } = people[15]!
  expect(await friends()).not.toContain(id)
  await reader(user.addFriends, { uuid: id } as never)
  expect(await friends()).toContain(id)
})

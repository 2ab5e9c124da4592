import { expect, it } from 'vitest'
import type { RoomCooperation } from '@/model/customer'
import type { UserInfo } from '@/model/user'
import { useStore } from '@/store'
import { invitedCustomer, isRunning, ownSide } from './combinedList'

const entry = (id: number, with_user: number, status = 1) => ({ status, client: { id, with_user, status: 1 } })
const invitation = (changes: object = {}) =>
  ({
    status: 1,
    form: { id: 1 },
    to: { id: 3 },
    room: { with_user: 1 },
    client: [entry(20, 2), entry(30, 3)],
    ...changes,
  }) as unknown as RoomCooperation

it("shows a running cooperation with the invited agent's customer, not the first one", () => {
  expect(isRunning(invitation())).toBe(true)
  expect(invitedCustomer(invitation())?.id).toBe(30)
  expect(invitedCustomer(invitation({ to: { id: 4 } }))).toBeUndefined()
})

it.each([
  { status: 0 },
  { room: undefined },
  { form: { id: 2 } },
  { client: [entry(20, 2), entry(30, 3, 0)] },
  { client: [entry(10, 1)] },
])('drops an invitation with %j', (changes) => {
  expect(isRunning(invitation(changes))).toBe(false)
})

it('shows each partner the other one’s name and their own share', () => {
  const names = { form: { id: 1, nickname: '邀请人' }, to: { id: 3, nickname: '受邀人' }, ZLYJ: '70' }
  const sideOf = (id: number) => {
    useStore().user.userinfo = { id } as UserInfo
    return ownSide(invitation(names))
  }
  expect(sideOf(1)).toMatchObject({ partner: { nickname: '受邀人' }, share: 70 })
  expect(sideOf(3)).toMatchObject({ partner: { nickname: '邀请人' }, share: 30 })
})

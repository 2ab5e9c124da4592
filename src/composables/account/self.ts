import type { Id } from '@/model/answer'
import type { AgencyIdentity } from '@/model/user'
import { useStore } from '@/store'
import { sameId } from '@/utils/sameId'

export const ownId = (): Id | undefined => useStore().user.userinfo?.id

export const isOwnId = (id: Id | undefined): boolean => sameId(id, ownId())

export function actingAgency(): AgencyIdentity | undefined {
  const agency = useStore().user.userinfo?.mechanism
  return agency?.uuid ? (agency as AgencyIdentity) : undefined
}

export const isVerified = (): boolean => Boolean(useStore().user.userinfo?.certified?.card_name)

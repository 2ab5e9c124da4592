/** The type of a member's record, and where the ids of agencies and members come from. */
import type { AgencyMember } from '../../src/model/user'
import type { User } from './people'
import { sequence, uuidOf } from './seed'

export interface Member extends Omit<AgencyMember, 'user' | 'mechanism'> {
  uid: number
  mechanism_id: number
  join_time: string
}

export const nextAgency = sequence(5001)
const nextMember = sequence(6001)

export function memberRow(
  mechanism_id: number,
  user: User,
  { role, ZW, join_time }: Pick<Member, 'role' | 'ZW' | 'join_time'>,
): Member {
  const id = nextMember()
  return {
    id,
    uuid: uuidOf('member', id),
    uid: user.id,
    mechanism_id,
    role,
    XM: user.card_name || user.nickname,
    ZW,
    LXDH: user.phone,
    YX: '',
    SFZJ: '',
    ZGZJ: '',
    QX: role,
    join_time,
  }
}

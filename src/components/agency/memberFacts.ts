import type { AgencyMember } from '@/model/user'

/** The properties of `MemberLine` for a member. */
export const memberFacts = ({ XM, role, LXDH, user }: AgencyMember) => ({
  name: XM ? `${XM}（${user.nickname})` : user.nickname,
  avatar: user.avatar,
  role,
  contact: LXDH || '未查询到联系方式',
})

import type { AgencyMember } from '@/model/user'

/** What `MemberLine` shows of a member in the lists from which agents are chosen. */
export const memberFacts = ({ XM, role, LXDH, user }: AgencyMember) => ({
  name: XM ? `${XM}（${user.nickname})` : user.nickname,
  avatar: user.avatar,
  role,
  contact: LXDH || '未查询到联系方式',
})

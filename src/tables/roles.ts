import type { MemberRole } from '@/model/user'

export const roleNames: Record<MemberRole, string> = {
  G: '机构管理员',
  F: '运营负责人',
  H: '运营合伙人',
  C: '运营成员',
}

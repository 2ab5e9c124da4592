import type { AgencyIdentity } from '@/model/user'
import { roles } from '@/tables/roles'

const media = ['管理员', '总监', '主编', '作者']
const jobTitles: Record<string, string[]> = {
  国家机构: media,
  社群团体: media,
  资讯传媒: media,
  知识创作: ['管理员', '圈主', '合伙人', '嘉宾'],
  地产开发: ['管理员', '总监', '经理', '置业顾问'],
  物业经纪: ['管理员', '店长', '经理', '经纪人'],
  物业运营: ['管理员', '总监', '经理', '运营人员'],
  广告代理: ['管理员', '总监', '经理', '客户主管'],
}

export const jobTitleOf = ({ mechanism_type = '', role }: Partial<AgencyIdentity> = {}): string =>
  jobTitles[mechanism_type]?.[roles.indexOf(role!)] ?? ''

import type { SettingRow } from '@/components/list/settingRow'
import type { Agency } from '@/model/user'
import { previewImages } from '@/platform/preview'
import { formatDate } from '@/utils/formatDate'
import { formatImage } from '@/utils/image'

const text = (title: string, value = ''): SettingRow => ({ title, value, slot: 'text' })
const time = (title: string, value?: string) => text(title, formatDate(value, 'datetime'))

function picture(title: string, key?: string): SettingRow {
  const value = formatImage(key)
  return key
    ? { title, value, slot: 'picture', arrow: false, action: () => previewImages({ urls: [value] }) }
    : { title }
}

export const registrationOf = (agency: Agency): Record<string, SettingRow[]> => ({
  公司信息: [
    picture('营业执照/组织机构代码证：', agency.business_license),
    text('公司全称：', agency.mechanism_name),
    text('组织机构代码：', agency.ZZJGDM),
    text('公司地址：', agency.address),
    text('公司法人姓名：', agency.lp_name),
    text('开户银行：', agency.bank_name),
    text('银行账号：', agency.bank_num),
    text('联系电话：', agency.phone),
  ],
  机构账号信息: [
    text('机构类型：', agency.mechanism_type),
    text('行业类型：', agency.category),
    picture('行业资质证书/组织机构凭证:', agency.ZZZS),
    text('机构账号名称：', agency.PPMC),
    picture('机构账号头像：', agency.avatar),
    text('机构品牌简介：', agency.PPJJ),
  ],
  机构运营人信息: [
    text('运营负责人姓名：', agency.operator_name),
    text('运营负责人手机号码：', agency.operator_phone),
    text('机构联系邮箱：', agency.LXYX),
    picture('企业授权委托书：', agency.porxy_book),
  ],
  机构认证信息: [time('开通时间：', agency.created_at), time('到期时间：', agency.expired_time)],
})

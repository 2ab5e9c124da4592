import type { Rule, Rules } from '@/components/form/rules'

export const filled = (message: string): Rule => ({
  required: true,
  validator: (value) => String(value).trim() !== '',
  message,
  trigger: 'blur',
  show: true,
})

export const fits = (pattern: RegExp, message: string, show = false): Rule => ({
  validator: (value) => pattern.test(String(value)),
  message,
  show,
})

export const memberRules: Rules = {
  XM: [filled('请输入你的姓名')],
  ZW: [filled('请输入你的职务')],
  LXDH: [filled('请输入你的联系方式'), fits(/^.{11}$/, '联系电话的长度不对'), fits(/^\d+$/, '请输入正确的联系方式')],
}

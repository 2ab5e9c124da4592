import { documentRow, groupedRow, textRow } from '@/components/agency/certification/rows'
import type { FieldRecord } from '@/components/form/fieldRecord'
import { grouped } from '@/tables/dictionary/entries'
import { labels } from '@/tables/labels'

const types = grouped({
  金融: labels('股票资质 基金资质 保险资质 期货资质 外汇资质 黄金及贵金属资质'),
  医疗卫生: labels('医学 中医 保健 心理 健身 整形'),
  教育: labels('教育'),
  司法: labels('司法'),
  其他: labels('其他'),
})

export const qualificationRows: FieldRecord[] = [
  textRow('ZHMC', '账号名称', '', { readOnly: true }),
  { type: 'radio', name: 'ZHLX', label: '账号类型', option: labels('个人账号 机构账号') },
  groupedRow('ZZLX', '资质类型', types, { placeholder: '请选择' }),
  documentRow('RZZL', '认证资料', [{ text: '上传图片' }]),
  textRow('ZZMC', '资质名称', '请输入'),
  textRow('ZLBH', '资料编号', '请输入'),
  textRow('ZLQX', '资料期限', '请输入'),
  {
    type: 'textarea',
    name: 'BCSM',
    label: '补充说明',
    labelPosition: 'top',
    placeholder: '获奖名称、代表作品等,提高认证成功率',
    maxlength: 100,
    count: true,
    borderBottom: false,
  },
]

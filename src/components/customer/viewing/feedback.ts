/** The form for an agent's notes on a viewing. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rules } from '@/components/form/rules'
import { grouped } from '@/tables/dictionary/entries'
import { labels } from '@/tables/labels'
import { formatDate } from '@/utils/formatDate'

const reasons = grouped({
  价格: labels('价格太高 首付太高 税费太高 物业费太高'),
  楼层: labels('楼层太高 楼层太低 不要顶层 不要一层'),
  房屋: labels('格局不好 采光不好 朝向不好 装修不好 楼龄太老 户型不好 房屋功能不全 采暖不好 其他房屋硬伤'),
  环境: labels(
    '环境不好 离地铁远 临街太吵 人车不分离 离垃圾车近 临近公墓寺庙 靠近加油站 交通不方便 商圈配套少 车位少 税费太高',
  ),
  其他: labels('学区名额被占用 产权不清晰 户口不能迁出 客户原因'),
})

export const viewingTime: FieldRecord = {
  type: 'dateTime',
  name: 'DKRQ',
  placeholder: '请选择带看日期',
  format: (time: string) => formatDate(time, 'spelledTime'),
}

export const feedbackFields = (companion = ''): FieldRecord[] => [
  { ...viewingTime, label: '带看时间', readOnly: true },
  { type: 'text', label: '陪看人', value: companion, readOnly: true },
  { type: 'checkbox', name: 'DKHX', label: '带看户型', option: labels('本房 同户型 反户型') },
  { type: 'checkbox', name: 'DKFK', label: '带看反馈', option: labels('有意向 再考虑 不满意') },
  {
    type: 'select',
    name: 'BMYYY',
    label: '不满意原因',
    placeholder: '请选择',
    options: reasons,
    column: 2,
    selectValue: 1,
    sign: '-',
  },
  { type: 'select', name: 'DWZS', label: '对外展示', placeholder: '请选择', options: labels('是 否') },
  {
    type: 'textarea',
    name: 'describe',
    labelPosition: 'top',
    placeholder: '带看反馈：通过此次带看，您一定对该房源有了更深的认识……',
    maxlength: 200,
    count: true,
    borderBottom: false,
  },
]

export const feedbackRules: Rules = {
  DKHX: [{ required: true, message: '请选择带看户型', trigger: 'change', show: true }],
  DKFK: [{ required: true, message: '请选择带看反馈', trigger: 'change', show: true }],
}

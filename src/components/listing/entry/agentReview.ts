/** The form for an agent's review of a listing. */
import { commentDetail } from '@/api/room'
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Id } from '@/model/answer'

export const readReview = async (sales_center_comment_id: Id) => (await commentDetail({ sales_center_comment_id })).data

export const reviewFields = Object.entries({
  selling_points: '核心卖点',
  unit_types_desc: '户型介绍',
  community_introduction: '小区介绍',
  surrounding_supporting: '周边配套',
  other_desc: '其它描述',
}).map(([name, label]): FieldRecord => ({
  type: 'textarea',
  name,
  label,
  placeholder: `请输入该房源${label}`,
  labelPosition: 'top',
  maxlength: 100,
  count: true,
  border: 'surround',
  padding: '8 12',
}))

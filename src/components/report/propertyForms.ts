/** The forms that report a listing, or correct a listing, a project or a community. */
import type { FieldRecord } from '@/components/form/fieldRecord'
import type { Rules } from '@/components/form/rules'
import { band, heading } from '@/components/form/sections'
import { labels } from '@/tables/labels'

export interface FeedbackSheet {
  fields: FieldRecord[]
  rules: Rules
}

const must = (message: string, min?: number) => [{ required: true, show: true, message, min }]
const choice = (label: string, name: string, items: string): FieldRecord => ({
  type: 'radio',
  label,
  name,
  option: labels(items),
  row: 1,
  labelPosition: 'top',
})
const story = (label: string, name: string, maxlength: number, placeholder: string): FieldRecord => ({
  type: 'textarea',
  label,
  name,
  maxlength,
  placeholder,
  count: true,
  border: 'surround',
  padding: '8 12',
  labelPosition: 'top',
})

const correction = (items: string, rules: Rules = { WTD: must('请选择问题点') }): FeedbackSheet => ({
  fields: [
    choice('请选择你想反馈的问题点', 'WTD', items),
    band,
    story('请详细描述您遇到的问题', 'WT', 300, '请详细描述您遇到的问题最多300字'),
  ],
  rules,
})

export const listingCorrection = correction(
  '是否电梯房有误 梯户比例有误 总楼层有误 建成年代有误 物业公司有误 人车分流有误 是否封闭有误 其他信息有误',
)
export const projectCorrection = correction(
  '价格错误（单价） 价格错误（总价） 项目地址错误 开盘时间错误 装修类型错误 售卖状态错误 周边配套缺失 优惠信息错误 没有我想要的信息 其他',
)
export const communityCorrection = correction(
  '基础信息有误 项目信息有误 生活信息有误 物业信息有误 小区实景有误 楼栋信息有误',
  {
    WTD: must('请选择纠错的类型'),
    WT: must('请详细描述你遇到的问题'),
  },
)

export const listingReport: FeedbackSheet = {
  fields: [
    choice('请选择举报类型', 'JBLX', '房源不存在 房源已售 价格不真实 图片不真实 其他（不涉及赔付）'),
    band,
    story('填写举报说明', 'reason', 200, '补充您遇到的问题，例如，是否带看，房源真实情况等(至少15字以上)'),
    { type: 'uploadImage', label: '上传凭证', name: 'SCPZ', max: 9, uploadType: 'house', labelPosition: 'top' },
    band,
    heading('举报人信息'),
    ...Object.entries({ YHMC: '姓名', YHK: '联系电话', SFZ: '身份证号' }).map(([name, label]): FieldRecord => ({
      type: 'text',
      label,
      name,
      phone: name === 'YHK',
      code: name === 'SFZ',
      placeholder: '请输入',
      borderBottom: true,
    })),
  ],
  rules: {
    JBLX: must('请选择举报类型'),
    reason: must('请填写15字以上的举报说明', 15),
    YHMC: must('请填写用户名称'),
    YHK: must('请填写联系电话'),
    SFZ: must('请填写身份证'),
  },
}

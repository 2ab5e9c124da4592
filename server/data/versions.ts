import type { Version } from '../../src/model/app'
import { ago } from './seed'

const notes: [string, number, string[]][] = [
  [
    '2.8.0',
    6,
    [
      '首页新增“问道”频道，提问和找房放在一起',
      '文章页支持合集，读完一篇可以直接看下一篇',
      '修复了部分手机上视频没有声音的问题',
    ],
  ],
  ['2.7.2', 27, ['搜索结果按类型分开显示', '私信可以发送房源卡片', '优化了列表滚动的流畅度']],
  ['2.7.0', 58, ['工作台支持客源与房源智能匹配', '钱包新增收益统计图', '调整了深色背景下的文字颜色']],
  ['2.6.1', 96, ['圈子新增打卡和作业', '发布文章时可以添加投票']],
  ['2.6.0', 140, ['全新的圈子首页', '支持青少年模式', '注册流程从五步减少到两步']],
  ['2.5.0', 203, ['上线创作中心', '房源详情增加周边配套地图']],
]

export const versions: Version[] = notes.map(([version_no, days, lines], at) => ({
  id: 29_001 + at,
  version_no,
  updated_at: ago(days),
  detailed: `<ol>${lines.map((line) => `<li>${line}</li>`).join('')}</ol>`,
}))

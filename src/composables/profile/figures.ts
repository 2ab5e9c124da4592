/** Labelled figures for `FiguresCard`, and those of a single work. */
import { PENDING, type Statistic, type WorkStatistics } from '@/model/creator'

export interface Figure {
  label: string
  value?: number | string
  /** What a question mark beside the label explains. */
  tip?: string
  /** A grey line below the value. */
  note?: string
  /** Updated later than the others. */
  delayed?: boolean
}

export const SHOWN_TIP = '作品被用户看到的次数'

function derived(inputs: (Statistic | undefined)[], work: (numbers: number[]) => number | string) {
  return inputs.includes(PENDING) ? PENDING : work(inputs.map((input) => Number(input) || 0))
}

const rate = (whole: Statistic | undefined, ...parts: (Statistic | undefined)[]) =>
  derived([whole, ...parts], ([all, ...some]) => {
    const sum = some.reduce((total, part) => total + part, 0)
    return `${all ? Math.round((sum / all) * 10000) / 100 : 0}%`
  })

export function workCards(work: WorkStatistics): { title: string; groups: Figure[][]; columns: number }[] {
  const { pv_number: reads, add_fans_number: won, sub_fans_number: lost } = work
  const unless = (marker: Statistic | undefined, value: Figure['value']) => (marker === PENDING ? PENDING : value)
  const reactions = [work.comment_number, work.like_number, work.share_number, work.collection_number]
  const income = `赞赏 ${work.reward_money ?? 0} | 付费${work.pay_money ?? 0}`
  const net = derived([won, lost], ([more, fewer]) => more! - fewer!)
  return [
    {
      title: '流量与收益',
      columns: 2,
      groups: [
        [
          { label: '展现量', value: work.show_number, tip: SHOWN_TIP },
          { label: '阅读量', value: reads },
          { label: '创作收益(₮)', value: work.create_income, note: income },
        ],
        [
          { label: '粉丝展现量', value: work.fans_show_number },
          { label: '粉丝阅读量', value: work.fans_pv_number },
          { label: '点击率', value: unless(work.DJL, rate(work.show_number, reads)) },
          { label: '互动率', value: unless(work.PJYDSC, rate(reads, ...reactions)), delayed: true },
        ],
      ],
    },
    {
      title: '粉丝',
      columns: 2,
      groups: [
        [
          { label: '增粉数', value: won, delayed: true },
          { label: '掉粉数', value: lost, delayed: true },
          { label: '净增粉丝数', value: unless(work.JZFSS, net), delayed: true },
          { label: '阅读转粉率', value: rate(reads, won), delayed: true },
        ],
      ],
    },
    {
      title: '互动',
      columns: 3,
      groups: [
        [
          { label: '评论量', value: work.comment_number },
          { label: '点赞量', value: work.like_number },
          { label: '转发量', value: work.share_number },
          { label: '收藏量', value: work.collection_number },
          { label: '赞赏量', value: work.reward_number },
          { label: '付费量', value: work.pay_number },
        ],
      ],
    },
  ]
}

/*
 * Checks the figures and fact lines of the older house pages against one made-up listing, offered
 * once for sale and once for rent. The lines are flattened into one text of labels and values, so
 * a wrong label, unit, order or dash makes the comparison fail.
 */
import { expect, it } from 'vitest'
import { shownLines, type FactLine } from '@/components/detail/facts'
import type { Listing } from '@/model/room'
import { communityFacts, rentalFacts, rentalFigures, saleFacts, saleFigures } from './facts'

const ask = () => {}
/**
 * A line is a single fact or a list of facts; `flat` makes both alike.
 */
const written = (lines: FactLine[]) =>
  shownLines(lines)
    .flat()
    .map(({ label, value }) => label + value)
    .join(' ')

it('shows each fact of a home and its community at its label', () => {
  // The sale price is in 万, so the unit price is 350 × 10,000 / 100 = 35000.00. The floor 15 is
  // the middle part of `XXDZ`.
  const size = { SJ: 350, ZJ: 4200, MJ: 100, HX: '3室2厅1卫', CX: '南', ZX: '精装修', XXDZ: '1-15-1501', DT: '是' }
  // The two parking counts are shown as one sum: 97 + 771 = 868.
  const info = {
    JZMJ: 62000,
    ZDMJ: 18000,
    RJL: 3.44,
    LHL: 30,
    DSCWS: 97,
    DXCWS: 771,
    CWPB: '1:0.9',
    WYF: 1.8,
    TCFWF: 80,
  }
  const plot = { ...info, WYGS: '安里', KFQY: '鹭澜', XQSS: ['花园', '会所'] }
  const room = { ZLDS: 8, ZHS: 964, info: plot, life: { RQF: 3.2, YSLX: '民用水', YDLX: '商用电' } }
  const home = (JYLX: string) =>
    ({
      ...size,
      JYLX,
      LRLX: '住宅',
      room_type: 0,
      info: { JYQS: '商品房', FWYT: '别墅' },
      project: { name: '湖滨里', address: '湖滨南路' },
      room: { ...room, name: '湖滨里', address: '湖滨南路' },
    }) as unknown as Listing
  const figures = (list: ReturnType<typeof saleFigures>) =>
    list.map(({ caption, parts }) => caption + parts.flat().join(''))
  expect(figures(saleFigures(home('出售')))).toEqual(['售价350万', '房型住宅', '建筑面积100㎡'])
  expect(figures(rentalFigures(home('出租')))).toEqual(['户型3室2厅1卫', '面积100m²', '楼层15', '朝向南'])
  expect(written(saleFacts(home('出售'), ask, ask))).toBe(
    '单价：35000.00元/㎡ 楼层：15 挂牌：- 朝向：南 年代：- 层高：- 权属：商品房 用途：别墅 结构：- 装修：精装修 电梯：是 ' +
      '小区：湖滨里 首付：- 地区：湖滨南路',
  )
  expect(written(rentalFacts(home('出租'), ask))).toBe(
    '类型：住宅 户型：3室2厅1卫 建筑年代：- 是否有电梯：是 小区：湖滨里 地址：湖滨南路',
  )
  expect(written(communityFacts(home('出售').room!))).toBe(
    '楼栋总数：8栋 总户数：964户 总建筑面积：62000㎡ 占地总面积：18000㎡ 容积率：3.44 绿化率：30% 车位数：868个 车位比：1:0.9 ' +
      '物业费：1.8元/㎡/月 燃气费：3.2 用水：民用水 用电：商用电 停车费用：80 物业公司：安里 开发商：鹭澜 小区配套：花园、会所',
  )
})

import { expect, it } from 'vitest'
import { shownLines, type FactLine } from '@/components/detail/facts'
import type { Project } from '@/model/project'
import type { Listing } from '@/model/room'
import { listingRows, projectRows, type ContrastRow } from '../compare/rows'
import { descriptionFacts, rentFacts } from './description'
import { headlineFacts, type Asking } from './headline'
import { layoutOf } from './layouts'
import { detailFields, getFormData } from './moreDetails'

const listing = (LRLX: string, JYLX: string, more: object = {}) =>
  ({ id: 1, uuid: 'a', LRLX, JYLX, ...more }) as Listing
const premises = (LRLX: string, JYLX: string, business_info: object, business_rent?: object) =>
  listing(LRLX, JYLX, { business: { business_info, business_rent } })
const ask: Asking = (text) => ({ text, run: () => {} })
const written = (lines: FactLine[]) =>
  shownLines(lines).map((line) => line.map(({ label, value }) => label + value).join(' '))
const cellsOf = (rows: ContrastRow[], name: string) => rows.find(({ label }) => label === name)!.cells!

it('hides tabs without content for an owner’s home, and shows nothing for an unknown kind', () => {
  expect(
    layoutOf(listing('住宅', '出售'))
      .tabs.map(({ name }) => name)
      .join(),
  ).toBe('周边配套,看房动态,小区详情,小区点评,推荐房源')
  expect(layoutOf(listing('写字楼', '出租')).sections.join()).toBe('detail,desc,periphery,look,housing,store,recommend')
  expect(layoutOf(listing('厂房', '出租'))).toEqual({ sections: [], tabs: [] })
})

it.each([
  ['商铺', '出租', '套内面积：暂无数据|楼层：- 装修：-|类型：-|停车位：-'],
  ['商铺', '出售', '套内面积：暂无数据|楼层：- 装修：-|类型：-|首付：暂无数据|挂牌：-'],
  ['写字楼', '出租', '套内面积：暂无数据|楼层：-|工位数量：- 隔间数量：-|会议室数量：0'],
  ['写字楼', '出售', '套内面积：暂无数据|楼层：-|工位数量：-|首付：暂无数据|挂牌：-'],
])('describes a bare %s %s', (LRLX, JYLX, lines) => {
  expect(written(descriptionFacts(premises(LRLX, JYLX, { HYSSL: '0' }), ask)).join('|')).toBe(lines)
})

it('leaves out missing facts', () => {
  const head = written(headlineFacts(listing('住宅', '出售', { SJ: 300, XXDZ: '1-10' }), ask))
  expect(head.join('|')).toBe(
    '小区：|单价：-|楼层：-（共-层）|套内：暂无数据|朝向：|装修：|首付：暂无数据|挂牌：|房源编码：-',
  )
  expect(written(rentFacts(listing('住宅', '出租')))).toEqual(['租金：-元/月'])
  expect(written(rentFacts(premises('商铺', '出租', {}, { ZDZQ: 12, ZXMZQ: 30 })))).toEqual([
    '租金：-元/月',
    '装修免租期：30',
  ])
})

it('shows the lease terms and trades of a shop among its details', () => {
  const form = getFormData(
    premises('商铺', '出租', { YT: '餐饮、零售,批发', KFZCGS: '0' }, { YJ: 9000, ZDZQ: 12, JZPL: 0 }),
  )
  expect(form).toMatchObject({ YT: ['餐饮', '零售', '批发'], KFZCGS: '可注册' })
  expect(
    detailFields(form)
      .map(({ label }) => label)
      .join(),
  ).toBe('小区,租金,面积,可否注册公司,业态,装修情况,押金,最短租期,挂牌时间')
})

it('compares only sales of the same kind, each with its own building', () => {
  const room = { building: [{ DYH: 1, SFYDT: '否' }] }
  const sale = listing('住宅', '出售', { XXDZ: '1-5', room })
  const rows = listingRows([{ ...sale, room_building: [{ LDMC: '2号楼', SFYDT: '是' }] }, sale])
  expect(cellsOf(rows, '电梯')).toEqual([{ text: '是' }, { text: '否' }])
  expect(listingRows([sale, listing('商铺', '出售')])).toEqual([])
  expect(listingRows([listing('住宅', '出租'), listing('住宅', '出租')])).toEqual([])
  const shops = listingRows([premises('商铺', '出售', { KFZCGS: '0' }), premises('商铺', '出售', {})])
  expect(cellsOf(shops, '可否注册公司')).toEqual([{ text: '可注册' }, { text: '' }])
})

it('gives building 1 its own structure, not that of building 11', () => {
  const project: Project = {
    id: 1,
    LPMC: '澜悦湾',
    sell: [
      { XSZT: '在售', BDLD: '1', ZXKPSJ: '2024-03-05' },
      { XSZT: '待售', BDLD: '2' },
    ],
    installment: [
      { LDH: '11,12', JZJG: '钢结构' },
      { LDH: '1号楼、2号楼', JZJG: '框架结构' },
    ],
  }
  const [cell] = cellsOf(projectRows([project, { id: 2, LPMC: '' }]), '在售楼栋')
  expect(cell!.entries!.map((lines) => lines.filter(Boolean))).toEqual([['1号楼', '框架结构', '2024.03.05开盘']])
})

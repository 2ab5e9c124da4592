/** Mini-programs, and who follows or used them. */
import * as applet from '../../../src/api/applet'
import { appletKind, type MiniProgram } from '../../../src/model/applet'
import { answer, refuse } from '../../answers'
import { Marks } from '../../data/reactions'
import { same, uuidOf } from '../../data/seed'
import { done, paged } from '../../lists'

const programs: MiniProgram[] = [
  ['Quorvi', 'm1-1'],
  ['房贷计算器', 'm5'],
  ['装修预算本', 'm3-2'],
  ['学区查询', 'm4'],
  ['搬家助手', 'm2-4'],
  ['物业报修', 'm1-3'],
  ['看房日历', 'm6'],
  ['家具比例尺', 'm3'],
  ['邻里团购', 'm2-5'],
  ['税费速算', 'm4-4'],
  ['公积金助手', 'm1-5'],
  ['验房清单', 'm5-2'],
  ['通勤地图', 'm6-3'],
  ['日照模拟', 'm2-1'],
  ['家政到家', 'm3-5'],
  ['水电缴费', 'm4-2'],
  ['旧物回收', 'm6-1'],
  ['绿植养护', 'm3-3'],
  ['合同范本', 'm5-3'],
  ['小区停车', 'm2-2'],
  ['户型画板', 'm1-4'],
  ['宽带办理', 'm6-5'],
].map(([title, picture], at) => ({
  id: 28_101 + at,
  applet_id: `gh_${uuidOf('applet', at).slice(0, 12)}`,
  title: title!,
  img_url: `seed/${picture}.svg`,
}))
const followed = new Marks()
const used = new Marks()

answer(applet.appletList, (ask) =>
  paged(ask, programs, (one) => ({ ...one, is_subscriptions: followed.has(ask.me, Number(one.id)) })),
)
answer(applet.appletUser, (ask) => {
  const me = ask.user()
  const marks = ask.number('type') === appletKind.followed ? followed : used
  const rows = marks.of(me).flatMap(({ on }) => programs.find(({ id }) => id === on) ?? [])
  const show = (one: MiniProgram) => ({ ...one, is_subscriptions: followed.has(me, Number(one.id)) })
  return { ...done, data: { data: paged(ask, rows, show).data } }
})
answer(applet.appletAdd, (ask) => {
  const program = programs.find(({ id }) => same(id, ask.arg.applet_id)) ?? refuse(404, '小程序不存在')
  const marks = ask.number('type') === appletKind.followed ? followed : used
  marks.set(ask.user(), Number(program.id), true)
  return done
})

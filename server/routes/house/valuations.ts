/** Estimates of what a home is worth. */
import * as room from '../../../src/api/room'
import { isAmount } from '../../../src/model/listingEntry'
import { answer, refuse } from '../../answers'
import { ownOf } from '../../data/ownRights'
import { nestedList, ok } from '../../lists'
import { mayRead } from '../../data/projectRights'
import { findEstate } from '../../data/projects'
import { keepValuation, valuations } from '../../data/roomRecords'
import { valuate } from '../../data/valuation'

answer(room.roomValuation, (ask) => {
  const me = ask.user()
  const estate = findEstate(ask.text('with_project'))
  if (!estate || !mayRead(estate, me)) refuse(422, '请选择楼盘')
  const area = isAmount(ask.text('area')) ? ask.number('area') : refuse(422, '请输入面积')
  if (!Number(estate.DJ)) refuse(422, '该楼盘暂无均价，无法估值')
  const valuation = valuate(estate, ask.number('room_num', 3), area)
  const { projectInfo: project, area_price_array } = valuation
  keepValuation({ by: me.id, project, room_num: ask.text('room_num'), area, average_price: area_price_array.price })
  return ok(valuation)
})
answer(room.roomValuationList, (ask) => {
  const me = ask.user()
  return nestedList(ask, ownOf(me, valuations), ({ by: _, ...valuation }) => valuation)
})

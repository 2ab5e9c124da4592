/** Reports of listings, and corrections to them. */
import * as room from '../../../src/api/room'
import { lengthOf } from '../../../src/utils/written'
import { answer, refuse, type Ask } from '../../answers'
import { each, text } from '../../fields'
import { done } from '../../lists'
import { addSubmission } from '../../data/roomRecords'
import { needRoom } from './rooms'

const reportNeeds = {
  JBLX: '请选择举报类型',
  reason: '请填写15字以上的举报说明',
  YHMC: '请填写用户名称',
  YHK: '请填写联系电话',
  SFZ: '请填写身份证',
}
function reportOf(ask: Ask) {
  for (const [name, message] of Object.entries(reportNeeds))
    if (!ask.text(name).trim() || (name === 'reason' && lengthOf(ask.text(name)) < 15)) refuse(422, message)
  return ask.fields(each(text, 'SCPZ', ...Object.keys(reportNeeds)))
}
export const correctionOf = (ask: Ask, unnamed = '请选择问题点') => ({
  WTD: ask.text('WTD') || refuse(422, unnamed),
  WT: ask.text('WT'),
})

answer(room.roomReport, (ask: Ask) => {
  const me = ask.user()
  addSubmission(me.id, needRoom(ask, ask.text('id')).uuid, 'WTD' in ask.arg ? correctionOf(ask) : reportOf(ask))
  return done
})

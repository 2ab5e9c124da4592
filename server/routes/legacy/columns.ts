/** The older operations for the columns and labels by which a circle sorts its posts. */
import * as newer from '../../../src/api/circle'
import type { Bag } from '../../../src/api/endpoint'
import * as user from '../../../src/api/user'
import { alias, answer, forwardTo, refuse, type Ask } from '../../answers'
import { labelsFor } from '../../data/circles'
import { find } from '../../data/seed'
import { ok } from '../../lists'
import { needCircle, renamedArguments } from './arguments'

answer(user.getColumn, (ask) => ok(needCircle(ask).columns.map(({ id, title }) => ({ id, column_name: title }))))
answer(user.getTopic, (ask) => ok(labelsFor(needCircle(ask), ask.me).map(({ id, title }) => ({ id, topic: title }))))

/** Some older operations call a label a topic. By default every member may use the label (`is_all`), and its posts
 *  appear in the circle's list of all posts, too (`is_subject`). */
const labelled = (ask: Ask): Bag => ({
  is_all: 1,
  is_subject: 1,
  ...ask.arg,
  ...renamedArguments({ topic: 'title' })(ask),
})
const asColumn = renamedArguments({ id: 'special_column_id', column_name: 'title' })

alias(user.column, newer.circleColumnCreate, asColumn)
alias(user.putColumnId, newer.circleColumnEdit, asColumn)
alias(user.columnId, newer.circleColumnDelete, asColumn)
for (const operation of [user.postTopic, user.postLabel]) alias(operation, newer.circleLabelsEdit, labelled)
for (const operation of [user.putTopic, user.putLabel]) alias(operation, newer.circleLabelsUpdate, labelled)
for (const operation of [user.deleteTopic, user.deleteLabel])
  alias(operation, newer.circleLabelsDelete, renamedArguments({}))
alias(user.LabelList, newer.circleLabelsList, renamedArguments({}))
// `getLabelId` has the same endpoint.
alias(user.getTopicId, newer.circleLabelDetail, renamedArguments({}))

const isColumn = (ask: Ask) => ask.text('type') === 'column'
answer(user.operateListPut, (ask) =>
  isColumn(ask)
    ? forwardTo(newer.circleColumnEdit, ask, asColumn(ask))
    : forwardTo(newer.circleLabelsUpdate, ask, labelled(ask)),
)
answer(user.operateDelete, (ask) =>
  forwardTo(isColumn(ask) ? newer.circleColumnDelete : newer.circleLabelsDelete, ask, asColumn(ask)),
)
answer(user.operateDetails, (ask) => {
  const one = needCircle(ask)
  return ok(find<{ id: number }>(isColumn(ask) ? one.columns : one.labels, ask.text('id')) ?? refuse(404, '内容不存在'))
})

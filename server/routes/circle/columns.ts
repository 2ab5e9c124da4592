/** A circle's columns and labels. */
import * as circle from '../../../src/api/circle'
import { LONGEST_COLUMN_TITLE, LONGEST_LABEL, MOST_COLUMNS, MOST_OWNER_LABELS } from '../../../src/model/circle'
import { labelType } from '../../../src/model/circleSettings'
import { lengthOf } from '../../../src/utils/written'
import { answer, refuse, type Ask } from '../../answers'
import { listedIn, posts } from '../../data/circlePosts'
import { clubs, findClub, newLabel, labelsFor, nextEntryId } from '../../data/circles'
import type { Club, Label, Post } from '../../data/circleTypes'
import { find, same } from '../../data/seed'
import { each, oneOf } from '../../fields'
import { done, ok } from '../../lists'
import { needActiveMember, needClubAs, needClub, needPost, needOwner, newOrder, needManager } from './access'

answer(circle.circleColumnList, (ask) => {
  const one = needClub(ask)
  const listed = listedIn(one, ask.me)
  const filedIn = (column: number) => listed.filter(({ columns }) => columns.includes(column)).map(({ id }) => ({ id }))
  return ok(one.columns.map((column) => ({ ...column, release: filedIn(column.id) })))
})
answer(circle.circleColumnCreate, (ask) => {
  const one = needClubAs(ask, needManager)
  const title = ask.text('title').trim()
  if (!title || lengthOf(title) > LONGEST_COLUMN_TITLE) refuse(422, `专栏名称为1到${LONGEST_COLUMN_TITLE}个字`)
  if (one.columns.length >= MOST_COLUMNS) refuse(422, `最多可创建${MOST_COLUMNS}个专栏`)
  one.columns.push({ id: nextEntryId(), title })
  return done
})
const columnOf = (ask: Ask) => {
  const id = ask.text('special_column_id')
  const one = clubs.find(({ columns }) => columns.some((column) => same(column.id, id))) ?? refuse(404, '专栏不存在')
  needManager(ask, one)
  return { one, column: find(one.columns, id)! }
}
answer(circle.circleColumnEdit, (ask) => {
  const title = ask.text('title').trim()
  if (!title || lengthOf(title) > LONGEST_COLUMN_TITLE) refuse(422, `专栏名称为1到${LONGEST_COLUMN_TITLE}个字`)
  columnOf(ask).column.title = title
  return done
})
answer(circle.circleColumnDelete, (ask) => {
  const { one, column } = columnOf(ask)
  one.columns.splice(one.columns.indexOf(column), 1)
  for (const post of posts) post.columns = post.columns.filter((id) => id !== column.id)
  return done
})
answer(circle.circleColumnSort, (ask) => {
  const one = needClubAs(ask, needManager)
  const wanted = newOrder(ask.arg.sort ?? [])
  const place = (id: number) => wanted.find((entry) => same(entry.id, id))?.sort ?? 1e6
  one.columns.sort((a, b) => place(a.id) - place(b.id))
  return done
})
export const addToColumn = (post: Post, column: { id: number }) =>
  void (post.columns = [...new Set([...post.columns, column.id])])
answer(circle.circleColumnJoin, (ask) => {
  const { one, column } = columnOf(ask)
  const post = needPost(ask, ask.text('circles_article_id'))
  if (post.club !== one.id) refuse(422, '该内容不属于此圈子')
  addToColumn(post, column)
  return done
})
answer(circle.circleColumnCancel, (ask) => {
  const post = needPost(ask, ask.text('circles_article_id'))
  needManager(ask, findClub(post.club)!)
  post.columns = []
  return done
})

answer(circle.circleLabels, (ask) => ok(findClub(ask.text('circles_id'))?.labels ?? []))
answer(circle.circleLabelsList, (ask) => ok(labelsFor(needClub(ask), ask.me)))
answer([circle.circleLabelDetail, circle.circleLabelsInfo], (ask) =>
  ok(find(needClub(ask).labels, ask.text('id')) ?? refuse(404, '标签不存在')),
)

export const LABEL_RESERVED = '该标签仅圈主、合伙人、嘉宾和管理员可以使用'

function labelTitle(ask: Ask): string {
  const title = ask.text('title').trim()
  if (!title) refuse(422, '标签名称不能为空')
  return lengthOf(title) > LONGEST_LABEL ? refuse(422, `标签名称不能超过${LONGEST_LABEL}个字`) : title
}

function ownerLabel(ask: Ask, one: Club, edited?: Label) {
  const others = one.labels.filter((other) => other !== edited)
  const values = {
    title: edited && ask.arg.title === undefined ? edited.title : labelTitle(ask),
    ...ask.fields({ type: oneOf(...Object.values(labelType)), ...each(oneOf(0, 1), 'is_all', 'is_subject') }),
  }
  if (others.some(({ title }) => title === values.title)) refuse(422, '该标签已存在')
  if (
    (values.type ?? edited?.type) !== labelType.byMember &&
    others.filter(({ type }) => type === labelType.byOwner).length >= MOST_OWNER_LABELS
  )
    refuse(422, `最多可设置${MOST_OWNER_LABELS}个圈主标签`)
  return values
}

function add(one: Club, made: Label): Label {
  one.labels.push(made)
  return made
}

function writersLabel(ask: Ask, one: Club): Label {
  needActiveMember(ask, one)
  const title = labelTitle(ask)
  const existing = one.labels.find((other) => other.title === title)
  if (existing && !labelsFor(one, ask.me).includes(existing)) refuse(403, LABEL_RESERVED)
  return existing ?? add(one, newLabel(title, { type: labelType.byMember }))
}

answer(circle.circleLabelsEdit, (ask) => {
  if (ask.number('type') === 2) return ok(writersLabel(ask, needClub(ask)))
  const one = needClubAs(ask, needOwner)
  const values = ownerLabel(ask, one)
  return ok(add(one, newLabel(values.title, values)))
})
answer(circle.circleLabelsUpdate, (ask) => {
  const one = needClubAs(ask, needOwner)
  const existing = find(one.labels, ask.text('id')) ?? refuse(404, '标签不存在')
  Object.assign(existing, ownerLabel(ask, one, existing))
  return done
})
answer(circle.circleLabelsDelete, (ask) => {
  const one = needClubAs(ask, needOwner)
  one.labels = one.labels.filter(({ id }) => !same(id, ask.text('id')))
  return done
})

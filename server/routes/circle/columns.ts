/** A circle's columns and labels. */
import * as circle from '../../../src/api/circle'
import { answer, refuse, type Ask } from '../../answers'
import { clubs, findClub, label, listedIn, nextEntryId, posts, type Post } from '../../data/circles'
import { find, same } from '../../data/seed'
import { done, ok } from '../../lists'
import { clubFor, member, needClub, needPost, places, staff } from './access'

answer(circle.circleColumnList, (ask) => {
  const one = needClub(ask)
  const listed = listedIn(one, ask.me)
  const filedIn = (column: number) => listed.filter(({ columns }) => columns.includes(column)).map(({ id }) => ({ id }))
  return ok(one.columns.map((column) => ({ ...column, release: filedIn(column.id) })))
})
answer(circle.circleColumnCreate, (ask) => {
  const one = clubFor(ask, staff)
  const title = ask.text('title').trim()
  if (!title || title.length > 16) refuse(422, '专栏名称为1到16个字')
  one.columns.push({ id: nextEntryId(), title })
  return done
})
/** The column's circle, for those who may change it. */
const columnOf = (ask: Ask) => {
  const id = ask.text('special_column_id')
  const one = clubs.find(({ columns }) => columns.some((column) => same(column.id, id))) ?? refuse(404, '专栏不存在')
  staff(ask, one)
  return { one, column: find(one.columns, id)! }
}
answer(circle.circleColumnEdit, (ask) => {
  const title = ask.text('title').trim()
  if (!title || title.length > 16) refuse(422, '专栏名称为1到16个字')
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
  const one = clubFor(ask, staff)
  const wanted = places(ask.arg.sort ?? [])
  const place = (id: number) => wanted.find((entry) => same(entry.id, id))?.sort ?? 1e6
  one.columns.sort((a, b) => place(a.id) - place(b.id))
  return done
})
export const fileIn = (post: Post, column: { id: number }) =>
  void (post.columns = [...new Set([...post.columns, column.id])])
answer(circle.circleColumnJoin, (ask) => {
  const { one, column } = columnOf(ask)
  const post = needPost(ask.text('circles_article_id'))
  if (post.club !== one.id) refuse(422, '该内容不属于此圈子')
  fileIn(post, column)
  return done
})
answer(circle.circleColumnCancel, (ask) => {
  const post = needPost(ask.text('circles_article_id'))
  staff(ask, findClub(post.club)!)
  post.columns = []
  return done
})

answer(circle.circleLabels, (ask) => ok(findClub(ask.text('circles_id'))?.labels ?? []))
answer(circle.circleLabelsList, (ask) => ok(needClub(ask).labels))
answer(circle.circleLabelDetail, (ask) => ok(find(needClub(ask).labels, ask.text('id')) ?? refuse(404, '标签不存在')))
/** The settings' labels are the staff's; members add theirs while writing. */
answer(circle.circleLabelsEdit, (ask) => {
  const one = needClub(ask)
  if (ask.number('type') === 2) member(ask, one)
  else staff(ask, one)
  const title = ask.text('title').trim()
  if (!title) refuse(422, '标签名称不能为空')
  const known = one.labels.find((entry) => entry.title === title)
  if (known) return ok(known)
  const made = label(title, ask.number('is_all') ? 1 : 0, ask.number('is_subject') ? 1 : 0)
  one.labels.push(made)
  return ok(made)
})
answer(circle.circleLabelsUpdate, (ask) => {
  const one = clubFor(ask, staff)
  const known = find(one.labels, ask.text('id')) ?? refuse(404, '标签不存在')
  const title = ask.text('title').trim()
  if (!title) refuse(422, '标签名称不能为空')
  Object.assign(known, { title, is_all: ask.number('is_all') ? 1 : 0, is_subject: ask.number('is_subject') ? 1 : 0 })
  return done
})
answer(circle.circleLabelsDelete, (ask) => {
  const one = clubFor(ask, staff)
  one.labels = one.labels.filter(({ id }) => !same(id, ask.text('id')))
  return done
})

/** Writing and changing posts, clock-in entries and homework. */
import * as circle from '../../../src/api/circle'
import { circleRole, postType, MOST_LABELS } from '../../../src/model/circle'
import { reasonNotToPublish } from '../../../src/model/posting'
import { remarkLabels, contentKind } from '../../../src/model/publish'
import { answer, forwardTo, refuse, type Ask } from '../../answers'
import { addPost, challenges, findPost, isChallengeOnly, noDetails, posts, putInOrder } from '../../data/circlePosts'
import { isPublished, isPublic, mayChange } from '../../data/circleRights'
import { findClub, labelsFor, memberOf, membersOf } from '../../data/circles'
import { constants } from '../../data/choices'
import { notify } from '../../data/events'
import type { Club, Post } from '../../data/circleTypes'
import { find, stamp } from '../../data/seed'
import { checked, each, list, oneOf, text, textOrNumber } from '../../fields'
import { done, ok } from '../../lists'
import { callAt } from '../../timers'
import { anonymised } from '../../anonymousUploads'
import { needActiveMember, fewKeys, needClubAs, demandLength, needClub, needPost, needManager } from './access'
import { LABEL_RESERVED } from './columns'

const isTime = (time: string) => !time || stamp(Date.parse(time)).slice(0, 16) === time

const details = {
  theme_ids: checked(
    (value) => [...new Set(list(text)(value))].filter((id) => constants.interest!.some((one) => one.value === id)),
    ({ length }) => length <= 3,
    '至多选择3个分类',
  ),
  remark: oneOf('', ...remarkLabels),
  ...each(text, 'address_name', 'address'),
  ...each(textOrNumber, 'lng', 'lat'),
}

/** An edit may keep the labels that the post had, even those that the writer may not choose. */
function labelsOf(ask: Ask, one: Club, ids: string[], had: number[] = []): number[] {
  const chosen = [...new Set(ids)].flatMap((id) => find(one.labels, id) ?? [])
  const offered = labelsFor(one, ask.me)
  if (chosen.some((label) => !offered.includes(label) && !had.includes(label.id))) refuse(403, LABEL_RESERVED)
  if (chosen.length > MOST_LABELS) refuse(422, `添加的标签不能超过${MOST_LABELS}个`)
  return chosen.map(({ id }) => id)
}

/** A post can be in several columns (专栏), but the editor knows and sends only the first. If the user hasn't changed
 *  that one, the post stays in all its columns. */
function columnsOf(ask: Ask, one: Club, had: number[] = []): number[] {
  const id = ask.number('special_column_id', had[0])
  if (!id) return []
  if (!find(one.columns, id)) refuse(422, '该专栏不存在，请重新选择')
  return id === had[0] ? had : [id]
}

function written(ask: Ask, one: Club, old?: Post) {
  const { images, attachments, label_id, is_original, publish_time } = ask.fields({
    ...each(fewKeys, 'images', 'attachments', 'label_id'),
    is_original: oneOf(...Object.values(contentKind)),
    publish_time: checked(text, isTime, '发布时间不正确'),
  })
  const shown = (keys: string[]) => (old?.anonymous ? keys.map(anonymised) : keys)
  const body = {
    content: ask.longText('content', old?.content).trim(),
    images: shown(images ?? old?.images ?? []),
    attachments: shown(attachments ?? old?.attachments ?? []),
  }
  if (!body.content && !body.images.length && !body.attachments.length) refuse(422, '请输入内容')
  demandLength(body.content)
  if (is_original === contentKind.original && !ask.user().card_name) refuse(403, '需要完成实名认证才可发布原创内容')
  return {
    ...body,
    labels: labelsOf(ask, one, label_id ?? old?.labels.map(String) ?? [], old?.labels),
    columns: columnsOf(ask, one, old?.columns),
    original: is_original ?? old?.original ?? contentKind.unstated,
    details: { ...(old?.details ?? noDetails), ...ask.fields(details) },
    // A published post stays published.
    ...(!(old && isPublished(old)) &&
      publish_time &&
      publish_time > stamp() && { publish_time, created_at: `${publish_time}:00` }),
  }
}

/** If the topic was deleted while the user was writing, the post is published without it. */
function homeworkTopicOf(ask: Ask, one: Club): number {
  const topic = findPost(ask.number('task_id'))
  if (!topic) return 0
  return topic.club === one.id && topic.type === postType.homeworkTopic && isPublic(topic)
    ? topic.id
    : refuse(422, '作业题目不存在')
}

function challengeOf(ask: Ask, one: Club): number {
  const id = ask.number('punch_clock_id')
  if (!id) return 0
  const clock = find(challenges, id)
  if (clock?.club !== one.id) refuse(422, '打卡挑战不存在')
  return clock.end_date && clock.end_date < stamp().slice(0, 10) ? refuse(422, '该打卡挑战已结束') : id
}

/** Notifies the circle's members of a post by the owner, a partner or a guest (嘉宾) as soon as it is published. A post
 *  that appears only in its challenge isn't announced. */
function announce(post: Post): Post {
  const writer = memberOf({ id: post.by }, post.club)
  if (!posts.includes(post) || isChallengeOnly(post) || !writer || writer.role > circleRole.guest) return post
  if (isPublished(post)) for (const { uid } of membersOf(findClub(post.club)!)) notify('circlePost', post, writer, uid)
  else callAt(Date.parse(post.publish_time), () => announce(post))
  return post
}

/** Creates a post. If the app sends a text again because the answer was lost, the text's key `writing` leads to the
 *  existing post, which is edited instead. */
function publish(ask: Ask, one: Club, post: () => Partial<Post>) {
  const { id: by } = ask.user()
  const writing = ask.text('writing')
  const made = posts.find((old) => writing && old.writing === writing && old.club === one.id && old.by === by)
  if (made) forwardTo(circle.circleArticleEdit, ask, { circles_article_id: made.id })
  return ok({ id: (made ?? announce(addPost({ ...written(ask, one), ...post(), writing, club: one.id, by }))).id })
}

answer(circle.circleArticleCreate, (ask) => {
  const one = needClub(ask)
  const own = needActiveMember(ask, one)
  const reason = reasonNotToPublish(own, one.config)
  if (reason) refuse(403, reason)
  return publish(ask, one, () => ({ homework: homeworkTopicOf(ask, one), clock: challengeOf(ask, one) }))
})

answer(circle.circleArticleEdit, (ask) => {
  const post = needPost(ask, ask.text('circles_article_id'))
  if (!mayChange(post, ask.user())) refuse(403, post.answered ? '提问已被回答，不能再修改' : '只能修改自己的内容')
  const one = findClub(post.club)!
  needActiveMember(ask, one)
  const before = post.created_at
  Object.assign(post, written(ask, one, post))
  if (post.created_at !== before) announce(putInOrder(post))
  return done
})

answer(circle.circleHomeworkCreate, (ask) => {
  const one = needClubAs(ask, needManager)
  if (!ask.longText('content').trim()) refuse(422, '请输入作业内容')
  return publish(ask, one, () => ({ type: postType.homeworkTopic }))
})

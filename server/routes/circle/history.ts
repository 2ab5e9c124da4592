/** What the viewer has read, liked, collected, commented on and reported in circles. */
import * as circle from '../../../src/api/circle'
import * as mine from '../../../src/api/mine'
import type { CircleReport } from '../../../src/model/circle'
import { answer, refuse, type Ask } from '../../answers'
import { ownOf } from '../../data/ownRights'
import { findPost, postCollections, postLikes, postVisits, remarks } from '../../data/circlePosts'
import { isVisible, mayFind } from '../../data/circleRights'
import { clubs, findClub } from '../../data/circles'
import { clubCard, excerpt, showPost, showRemark } from '../../data/circleViews'
import type { Marks } from '../../data/reactions'
import { sequence, stamp } from '../../data/seed'
import { circleList, done, paged } from '../../lists'
import type { Viewer } from '../../data/people'
import { texts } from './access'
import { deleteRemarks } from './comments'

function isThere(id: unknown, me: Viewer): boolean {
  const post = findPost(id)
  return !!post && isVisible(post, me)
}

for (const [operation, marks] of [
  [circle.circleBrowseList, postVisits],
  [circle.circleCollectList, postCollections],
  [circle.circleLikeList, postLikes],
] as const)
  answer(operation, (ask) => {
    const me = ask.user()
    const list = marks.of(me).filter(({ on }) => isThere(on, me))
    return circleList(ask, list, ({ id, on }) => ({
      id,
      article_id: on,
      CirclesArticleModel: showPost(findPost(on)!, me),
    }))
  })
const chosen = (ask: Ask) => texts(ask.arg.ids)
const clear = (marks: Marks, field: 'id' | 'on') => (ask: Ask) => {
  const ids = chosen(ask)
  marks.drop(ask.user(), (row) => ids.includes(String(row[field])))
  return done
}
answer(circle.circleBrowseDelete, clear(postVisits, 'on'))
answer(circle.circleCollectDelete, clear(postCollections, 'id'))
answer(circle.circleLikeDelete, clear(postLikes, 'id'))

answer(circle.circleCommentList, (ask) => {
  const me = ask.user()
  const list = ownOf(me, remarks).filter(({ post }) => isThere(post, me))
  return circleList(ask, list, (remark) => {
    const { content, circles_user_model } = showRemark(remark, me)
    const post = showPost(findPost(remark.post)!, me)
    return {
      id: remark.id,
      article_id: remark.post,
      content,
      created_at: remark.created_at,
      circles_user_model,
      CirclesArticleModel: post,
    }
  })
})
answer(circle.circleCommentDelete, (ask) => {
  const ids = chosen(ask)
  deleteRemarks(ask, ...ownOf(ask.user(), remarks).filter(({ id }) => ids.includes(String(id))))
  return done
})

const reports: (CircleReport & { id: number; by: number; created_at: string })[] = []
const nextReportId = sequence(25_001)
answer(circle.circleReportCreate, (ask) => {
  const me = ask.user()
  const post = isThere(ask.text('article_id'), me) ? findPost(ask.text('article_id')) : undefined
  const one = findClub(ask.text('circle_id'))
  if (!post && !one) refuse(422, '举报的内容不存在')
  if (!ask.text('argument_type')) refuse(422, '请选择举报理由')
  reports.unshift({
    id: nextReportId(),
    by: me.id,
    article_id: post?.id ?? 0,
    circle_id: post ? 0 : one!.id,
    argument_type: ask.text('argument_type'),
    reason_type: ask.text('reason_type'),
    describe: ask.text('describe'),
    enclosure: texts(ask.arg.enclosure),
    created_at: stamp(),
  })
  return done
})
answer(circle.circleReportList, (ask) => {
  const me = ask.user()
  const list = ownOf(me, reports)
  return circleList(ask, list, ({ by: _, ...report }) => {
    const [one, post] = [findClub(report.circle_id), findPost(report.article_id)]
    return {
      ...report,
      ...(one && { CircleModel: { avatar: one.avatar, title: one.title } }),
      ...(post && { CirclesArticleModel: { introduction: excerpt(post, me) } }),
    }
  })
})

answer(mine.circleList, (ask) => {
  const word = ask.text('search') || ask.text('title')
  return paged(
    ask,
    clubs.filter((one) => mayFind(one, ask.me) && one.title.includes(word)),
    (one) => clubCard(one, ask.me),
  )
})

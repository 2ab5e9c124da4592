/** The older operations for a circle's posts and their comments. */
import * as newer from '../../../src/api/circle'
import type { Bag } from '../../../src/api/endpoint'
import * as user from '../../../src/api/user'
import { postType } from '../../../src/model/circle'
import { legacyPostType } from '../../../src/model/legacyCircle'
import { lightRow } from '../../../src/utils/lightRow'
import { alias, answer, forwardTo, refuse, type Ask } from '../../answers'
import { isShownOutside, listedIn, postCollections, postLikes, remarks, hiddenMembers } from '../../data/circlePosts'
import { clubs, membershipIn, findClub, memberOf, memberName, memberships } from '../../data/circles'
import { shownId, manages, mayAnswer } from '../../data/circleRights'
import type { Post } from '../../data/circleTypes'
import { showPost as showNewerPost, textFor } from '../../data/circleViews'
import { find, latestFirst, same } from '../../data/seed'
import { done, ok, paged } from '../../lists'
import { setMark, removePost } from '../circle/posts'
import { wholeList, needPost } from '../circle/access'
import { addToColumn } from '../circle/columns'
import { writeRemark } from '../circle/comments'
import { legacyComments, showCircle, showPost } from './views'
import { needCircle, renamedArguments } from './arguments'

/** A search covers only the text that the viewer may read. */
const postsIn = (ask: Ask) =>
  listedIn(needCircle(ask), ask.me).filter((post) => textFor(post, ask.me).includes(ask.text('q')))
answer([user.circleCardType, user.circleCardList, user.getInfoType], (ask) => {
  const one = needCircle(ask)
  const own = memberOf(ask.me, one.id)
  return {
    ...paged(ask.text('q') ? wholeList(ask) : ask, postsIn(ask), (post) => lightRow(showPost(post, ask.me))),
    circle: showCircle(one, ask.me),
    circle_user: own && { nickname: memberName(own, ask.me), with_user: own.uid },
    column: one.columns.map(({ id, title }) => ({ id, column_name: title })),
  }
})
answer(user.circleQuery, (ask) => {
  const word = ask.text('search')
  const list = clubs.flatMap((one) =>
    listedIn(one, ask.me).filter(
      (post) => isShownOutside(post, ask.me) && (one.title.includes(word) || textFor(post, ask.me).includes(word)),
    ),
  )
  return paged(ask, latestFirst(list), (post) => lightRow(showNewerPost(post, ask.me)))
})

answer(user.releaseDex, (ask) => ok(showPost(needPost(ask, ask.text('release')), ask.me)))
answer(user.operation, (ask) => {
  const one = needCircle(ask)
  return paged(
    wholeList(ask),
    listedIn(one, ask.me).filter(({ type }) => type === postType.homeworkTopic),
    (post) => showPost(post, ask.me),
  )
})
const draft = ({ arg }: Ask): Bag => ({
  circle_id: arg.circle,
  circles_article_id: arg.release,
  images: arg.cover,
  attachments: arg.file,
  label_id: arg.topic === undefined ? undefined : [arg.topic].flat(),
  is_original: arg.original,
  task_id: same(arg.type, 3) ? arg.parent_id : 0,
  punch_clock_id: arg.with_check,
})
/** The answer to a question is its first comment. */
function answerQuestion(ask: Ask) {
  const question = needPost(ask, ask.text('parent_id'))
  if (!mayAnswer(question, ask.user())) refuse(403, '只有被提问的人可以回答')
  writeRemark(ask, question).pinned = true
  return done
}
answer([user.dataRelease, user.addRelease, user.releaseLaunch], (ask) => {
  const type = ask.number('type')
  if (type === legacyPostType.answer) return answerQuestion(ask)
  return forwardTo(
    type === legacyPostType.homeworkTopic ? newer.circleHomeworkCreate : newer.circleArticleCreate,
    ask,
    draft(ask),
  )
})
alias(user.updataRelease, newer.circleArticleEdit, draft)
answer(user.circleDelete, (ask) => removePost(ask, needPost(ask, ask.text('id'))))

const head = (ask: Ask, post: Post) => manages(ask.user(), post.club) || refuse(403, '只有圈主和管理员可以操作')
const operations: Record<string, (ask: Ask, post: Post) => void> = {
  collect: (ask, post) => void setMark(ask, postCollections, post, true),
  uncollect: (ask, post) => void setMark(ask, postCollections, post, false),
  like: (ask, post) => void setMark(ask, postLikes, post, true),
  unlike: (ask, post) => void setMark(ask, postLikes, post, false),
  set_top: (ask, post) => head(ask, post) && (post.top = true),
  set_essence: (ask, post) => head(ask, post) && (post.essence = true),
  remove_essence: (ask, post) => head(ask, post) && (post.essence = false),
  inside_column(ask, post) {
    head(ask, post)
    const column = find(findClub(post.club)!.columns, ask.text('column')) ?? refuse(404, '专栏不存在')
    addToColumn(post, column)
  },
  shield_user(ask, post) {
    // The list of hidden members would reveal the anonymous author.
    if (post.anonymous) refuse(422, '该作者已匿名，无法屏蔽')
    const row = membershipIn(post.club, post.by)
    if (row) hiddenMembers.set(ask.user(), row.id, ask.text('shield_user', 'shield') === 'shield')
  },
  share: (_, post) => void (post.heat += 3),
  share_comment: (_, post) => void (post.heat += 3),
}
answer(
  [
    user.operateList,
    user.operateCancel,
    user.operateCollection,
    user.operateIncome,
    user.operateLike,
    user.operateRelieve,
    user.operateReport,
    user.operateShare,
    user.operateTopping,
    user.updataOperateCollect,
  ],
  (ask) => {
    const action = ask.text('action')
    const operate = Object.hasOwn(operations, action) ? operations[action]! : refuse(404, '没有这个操作')
    const hidden = action === 'shield_user' && find(memberships, ask.text('id'))
    // To show a hidden member again, the call sends that member's id in place of a post's.
    if (hidden) hiddenMembers.set(ask.user(), hidden.id, false)
    else operate(ask, needPost(ask, ask.text('id')))
    return done
  },
)

answer(user.comment, (ask) => {
  writeRemark(ask, needPost(ask, ask.text('release')))
  return done
})
answer([user.commentReply, user.circleCommentReply], (ask: Ask) => {
  const post = needPost(ask, ask.text('release'))
  // `key` identifies the comment that is answered: by its own id, or by the user id of its writer (0 if the writer is
  // anonymous). A user id stands for this user's latest comment on the post.
  const key = Number(ask.text('parent_user_id') || ask.text('parent_id'))
  const answered = remarks.find((one) => one.post === post.id && [one.id, shownId(post, one.by, ask.me)].includes(key))
  writeRemark(ask, post, answered?.id)
  return done
})
answer(user.commentList, (ask) => ok(legacyComments(needPost(ask, ask.text('release')), ask.me)))

answer(user.circleTypeList, (ask) => paged(ask, postsIn(ask), (post) => showPost(post, ask.me)))

alias(user.payQuestion, newer.circleQuestionCreate, renamedArguments({ user: 'question_uid' }))

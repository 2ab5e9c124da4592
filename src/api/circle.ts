import type {
  Circle,
  CircleArticle,
  CircleArticleDraft,
  CircleArticleEntry,
  CircleCard,
  CircleClock,
  CircleColumn,
  CircleComment,
  CircleCommentEntry,
  CircleHomework,
  CircleLabel,
  CircleMember,
  CircleMembers,
  CircleMenu,
  CircleOrder,
  CircleQuestionAllowance,
  CircleReport,
  CircleReportEntry,
  CircleRespondent,
  CircleShield,
  CircleTheme,
  circleRole,
} from '@/model/circle'
import type { Answer, CirclePage, Done, Flag, Id, Paged } from '@/model/answer'
import type { CircleConfig } from '@/model/circleSettings'
import type { Ids, Query } from './arguments'
import { create, get, post } from './endpoint'

type CircleArg = Ids<'circles_id'>
type MemberArg = Ids<'circles_id' | 'uid'>
type ShieldArg = Ids<'circles_id' | 'circles_user_id'>
type ArticleArg = Ids<'circles_article_id'>
type CommentArg = Ids<'circles_article_comment_id'>
type ColumnArg = Ids<'special_column_id'>
type CommentsArg = Paged & ArticleArg
type NewComment = ArticleArg & { circle_id: Id; content: string }
type NewReply = CommentArg & { circle_id: Id; content: string }
type LabelledArg = Paged & Ids<'circle_id' | 'article_label_id'>
/** The key of a text. If the app sends a text again with the same key, the server changes the existing post and doesn't
 *  create a second one. This needs `settings.extensions`. */
type Keyed = { writing?: string }
type OneLabel = Ids<'circles_id' | 'id'>
type IntroductionArg = MemberArg & { camp_introduction: string }
type NotifyArg = CircleArg & { is_dynamic_message: 0 | 1 }
type InviteArg = CircleArg & { role: typeof circleRole.partner | typeof circleRole.guest }
type LabelArg = CircleArg & { title: string; type: CircleLabel['type']; is_subject: 0 | 1; is_all: 0 | 1 }
type Picked = { ids: Id[] }
type Sorted = { id: Id; sort: number }[]
type List<T> = Answer<T[]>
type Whole<T> = Answer<{ list: T[] }>
type Made = Answer<Ids<'id'> | undefined>
/** Each call reverses the flag, such as "liked", and returns its new value. */
type Toggled = Answer<Flag>

type NewCircle = Pick<Circle, 'title' | 'avatar' | 'is_pay' | 'pay_type'> & {
  pay_number?: Id
  theme_id_array: Id[]
  label_id?: Id
  checked?: '1'
}
type CircleEdit = CircleArg & { theme_id_array?: Id[] } & Partial<
    Pick<Circle, 'title' | 'introduction' | 'avatar' | 'highlights' | 'pay_number' | 'pay_type'>
  >
type CircleListArg = Paged & { theme_id?: Id; accumulated_income?: 1; number_articles?: 1; random?: 1 }
type ArticleListArg = Paged & { circle_id: Id; menu_id?: Id; special_column_id?: Id; punch_clock_id?: Id; task_id?: Id }
/** For a homework topic the answer includes the number of members who have submitted. */
type ArticlePage = CirclePage<CircleArticle> & { data: { number_people?: number } }
type NewClock = {
  circle_id: Id
  title: string
  description: string
  total_days: number
  /** "-1" for no end. */
  end_date: string
  show_type: 0 | 1
}
type NewQuestion = CircleArg & {
  content: string
  images: string[]
  question_uid: Id
  anonymous: Flag
  pay_money: Id
}
/** Only a paid question brings an order. */
type QuestionOrder = { CommdoityOrder?: CircleOrder }
type ReportArg = CircleReport & { name: string; id_number: string; contact_information: string }

// Circles
export const circleThemes = get.object<void, List<CircleTheme>>('/circles/theme-list')
export const circleFollowList = get.object<void, List<CircleTheme>>('/circles/theme-header-list')
export const circleFoundThemeList = get.object<void, CirclePage<CircleArticle>>('/circles/article-theme-list')
export const circleList = get.object<CircleListArg, CirclePage<Circle>>('/circles/list')
export const circleMyList = get.object<Paged, Whole<Circle>>('/circles/my-list')
export const circleInfo = get.object<CircleArg, Answer<Circle>>('/circles/detail')
export const circleCreate = create.body<NewCircle, Answer<Circle>>('/circles/create')
export const circleInfoEdit = post.body<CircleEdit, Done>('/circles/update')
export const circleCampIntroduce = post.body<IntroductionArg, Done>('/circles/camp-introduction')
export const circleManage = get.object<CircleArg, Answer<CircleConfig>>('/circles/config-detail')
export const circleManageEdit = post.body<CircleArg & Partial<CircleConfig>, Done>('/circles/config')
export const circleMenus = get.object<CircleArg, List<CircleMenu>>('/circles/menu-list-all')
export const circleMenuSort = post.body<{ circle_id: Id; sort_value: Sorted }, Done>('/circles/menu-sort')
export const circleNotifySetting = post.body<NotifyArg, Done>('/circles/is-dynamic-message-update')
export const circleJoin = post.body<CircleArg & { join_type: 1 | 2 }, Answer<CircleOrder>>('/circles/join')
export const circleExit = post.body<MemberArg, Done>('/circles/quit')
export const circleInvite = get.object<InviteArg, Answer<{ invite_code: string }>>('/circles/invite-link')
export const circleRenew = create.body<CircleArg, Done>('/circles/admin-renew')
export const circleRenewUser = post.body<CircleArg, Answer<CircleOrder>>('/circles/renew')
export const circleUnrenewalList = get.object<CircleArg, List<CircleMember>>('/circles/renew-list')
export const circleCard = get.object<CircleArg, Answer<CircleCard>>('/circles/business-card')
export const circleCardEdit = post.body<CircleArg & { name: string }, Done>('/circles/nickname-update')

// Members
export const circleUserList = get.object<CircleArg, Answer<CircleMembers>>('/circles/user-list')
export const circleAdmin = post.body<MemberArg, Done>('/circles/user-set-admin')
export const circleAdminCancel = post.body<MemberArg, Done>('/circles/user-cancel-admin')
export const circleUserRemove = post.body<MemberArg, Done>('/circles/user-remove')
export const circleApprovalList = get.object<CircleArg, List<CircleMember>>('/circles/approve-list')
export const circleApprovalSuccess = post.body<MemberArg, Done>('/circles/approve')
export const circleApprovalReject = post.body<MemberArg, Done>('/circles/approve-delete')
export const circleBlackCreate = post.body<MemberArg, Done>('/circles/black')
export const circleBlackCancel = post.body<MemberArg, Done>('/circles/black-delete')
export const circleBlackList = get.object<CircleArg, List<CircleMember>>('/circles/black-list')
export const circleShieldCreate = post.body<ShieldArg, Done>('/circles/shield')
export const circleShieldCancel = post.body<ShieldArg, Done>('/circles/shieldDelete')
export const circleShieldList = get.object<CircleArg, List<CircleShield>>('/circles/shield-list')
export const circleAnswersList = get.object<CircleArg, List<CircleRespondent>>('/circles/respondent')

// Posts, questions, homework and clock-in
export const circleArticleList = get.object<ArticleListArg, ArticlePage>('/circles/article-list')
export const circleArticleInfo = get.object<ArticleArg, Answer<CircleArticle>>('/circles/article-detail')
export const circleArticleCreate = post.body<CircleArticleDraft & Keyed, Made>('/circles/article-create')
export const circleArticleEdit = post.body<CircleArticleDraft & ArticleArg, Done>('/circles/article-update')
export const circleArticleDelete = post.body<ArticleArg, Done>('/circles/article-delete')
export const circleArticleLike = create.body<ArticleArg, Toggled>('/circles/article-like')
export const circleArticleCollect = create.body<ArticleArg, Toggled>('/circles/article-collect')
export const circleArticleEssence = create.body<ArticleArg, Toggled>('/circles/article-essence')
export const circleArticleTop = create.body<ArticleArg, Toggled>('/circles/article-top')
export const circleQuestionCreate = create.body<NewQuestion, Answer<QuestionOrder>>('/circles/questions-create')
export const circleQuestionCount = get.object<CircleArg, Answer<CircleQuestionAllowance>>('/circles/questions-count')
export const circleHomeworkList = get.object<Paged & Ids<'circle_id'>, Whole<CircleHomework>>('/circles/task-list')
export const circleHomeworkCreate = post.body<CircleArg & { content: string } & Keyed, Made>('/circles/task-create')
export const circleClockList = get.object<Paged & Ids<'circle_id'>, Whole<CircleClock>>('/circles/punch-clock-list')
export const circleClockCreate = create.body<NewClock, Done>('/circles/punch-clock')
export const circleClockInfo = get.object<Ids<'punch_clock_id'>, Answer<CircleClock>>('/circles/punch-clock-detail')

// Comments on posts
export const circleArticleCommentList = get.object<CommentsArg, CirclePage<CircleComment>>('/circles/comment-list')
export const circleArticleCommentCreate = create.body<NewComment, Answer<CircleComment>>('/circles/comment-create')
export const circleArticleCommentReply = create.body<NewReply, Answer<CircleComment>>('/circles/comment-reply')
export const circleArticleCommentDelete = post.body<CommentArg, Done>('/circles/comment-delete')
/** Pins a comment; `release: 1` unpins it. */
export const circleArticleTopReply = post.body<CommentArg & { release?: 1 }, Done>('/circles/comment-top')

// Columns and labels
export const circleColumnList = get.object<CircleArg, List<CircleColumn>>('/circles/column-list')
export const circleColumnCreate = create.body<CircleArg & { title: string }, Done>('/circles/column-create')
export const circleColumnEdit = post.body<ColumnArg & { title: string }, Done>('/circles/column-update')
export const circleColumnDelete = post.body<ColumnArg, Done>('/circles/column-delete')
export const circleColumnSort = post.body<CircleArg & { sort: Sorted }, Done>('/circles/column-sort')
export const circleColumnJoin = post.body<ColumnArg & ArticleArg, Done>('/circles/column-join')
export const circleColumnCancel = post.body<ArticleArg, Done>('/circles/column-cancel')
export const circleLabelsList = get.object<CircleArg, List<CircleLabel>>('/circles/article-label-list')
// Creates a label, whatever the name says.
export const circleLabelsEdit = create.body<LabelArg, Answer<CircleLabel>>('/circles/article-label-create')
export const circleLabelsUpdate = post.body<OneLabel & LabelArg, Done>('/circles/article-label-update')
export const circleLabelsDelete = post.body<OneLabel, Done>('/circles/article-label-delete')
export const circleLabelDetail = get.object<OneLabel, Answer<CircleLabel>>('/circles/article-label-detail')
export const circleLabelArticleList = get.object<LabelledArg, CirclePage<CircleArticle>>(
  '/circles/article-list-by-label',
)

// The viewer's own lists across circles
export const circleBrowseList = get.object<Paged, CirclePage<CircleArticleEntry>>('/circles/article-history')
export const circleCollectList = get.object<Paged, CirclePage<CircleArticleEntry>>('/circles/article-collect-list')
export const circleCommentList = post.body<Paged, CirclePage<CircleCommentEntry>>('/circles/comment-my-list')
export const circleLikeList = get.object<Paged, CirclePage<CircleArticleEntry>>('/circles/article-like-list')
export const circleReportList = get.object<Paged, CirclePage<CircleReportEntry>>('/circles/report-my-list')
// `circleBrowseDelete` takes the entries' `article_id`. The three operations below it take the entries' `id`.
export const circleBrowseDelete = post.body<Picked, Done>('/circles/article-history-delete')
export const circleCollectDelete = post.body<Picked, Done>('/circles/article-collect-delete')
export const circleCommentDelete = post.body<Picked, Done>('/circles/comment-list-delete')
export const circleLikeDelete = post.body<Picked, Done>('/circles/article-like-delete')
export const circleReportCreate = create.body<ReportArg, Done>('/circles/report')

// Part of the interface, called by no page
export const interestList = get.params<Query, List<{ name: string }>>('/news/interest')
export const circleLabels = get.object<CircleArg, List<CircleLabel>>('/circles/label-list')
export const circleLabelsInfo = get.object<OneLabel, Answer<CircleLabel>>('/circles/article-label-detail')

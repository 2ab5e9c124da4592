import type { Flag, Id } from './answer'
import type { CircleConfig, circleService, labelType, MembershipTerm, renewalNeed } from './circleSettings'
import type { Person } from './user'

export const circleRole = { owner: 1, partner: 2, guest: 3, admin: 4, member: 5 } as const
export type CircleRole = (typeof circleRole)[keyof typeof circleRole]

export const membershipStatus = { member: 1, waiting: 3 } as const

/** The right to mark a post as excellent (精华). */
export const MARK_ESSENCE = 2

export const postType = { post: 1, question: 2, homeworkTopic: 3 } as const

/** The `types` of the editor's query. */
export const writingKind = { post: 0, assignment: 2, answer: 3, clockIn: 4 } as const

export const mostByRole = { [circleRole.partner]: 10, [circleRole.guest]: 50 } as const
export const MOST_LABELS = 5
export const LONGEST_LABEL = 20
export const LONGEST_CIRCLE_NAME = 16
export const LONGEST_INTRODUCTION = 100
/** Also limits the title of the link that opens the list of columns. */
export const LONGEST_COLUMN_TITLE = 16
export const MOST_COLUMNS = 30
/** Labels of the type `byOwner`. */
export const MOST_OWNER_LABELS = 50
/** What a member can offer for an answer, in coins. */
export const questionFee = { least: 9, most: 200 } as const

export const hasRole = (circle: Pick<Circle, 'circles_user_model'> | undefined, ...roles: CircleRole[]): boolean =>
  roles.some((one) => one === circle?.circles_user_model?.role)

/** Whether the viewer's request to join still waits for approval. */
export const isWaiting = ({ circles_user_model }: Circle): boolean =>
  circles_user_model?.status === membershipStatus.waiting
/** Whether the circle's home opens for the user. It tells applicants, who may not count as members yet, to wait. */
export const mayEnter = (circle: Circle): boolean => Boolean(circle.is_join) || isWaiting(circle)

export interface CircleTheme {
  id: Id
  title: string
  sort?: number
}

/** `id` is the membership's, `uid` the user's. */
export interface CircleMember {
  id: Id
  uid: Id
  name: string
  avatar?: string
  role?: CircleRole
  role_text?: string
  status?: number
  is_dynamic_message?: 0 | 1
  user?: Partial<Person>
  user_model?: Partial<Person>
  camp_introduction?: string
  created_at?: string
  expiration_date?: string
}

/** `id` is the user's, not the membership's. */
export interface MemberSummary {
  id: Id
  avatar?: string
  nickname: string
  days: number
  release_count: number
  like_count: number
}

/** A member whose posts the viewer hides. */
export interface CircleShield {
  id: Id
  circles_user_model: CircleMember
}

export interface CircleRespondent extends CircleMember {
  number?: number
  introduce?: string
  is_respondent?: Flag
  is_respondent_text?: string
}

/** `administration`: the owner, the partners and the guests (嘉宾). `user`: all other members. Despite the names, the
 *  administrators are in `user`. */
export interface CircleMembers {
  administration: CircleMember[]
  user: CircleMember[]
}

export interface CircleCard {
  id?: Id
  name: string
  join_days?: number
  post_number?: number
  hot_value?: number
}

export interface Circle {
  id: Id
  title: string
  avatar: string
  number?: string
  introduction?: string
  highlights?: string
  CirclesThemeModel?: CircleTheme[]
  circle_leader?: Pick<CircleMember, 'name' | 'avatar'>
  circles_leader_user_model?: { nickname: string; avatar?: string }
  /** The number of new posts. */
  renew?: number
  lineup?: { creater: CircleMember; partner: CircleMember[]; guest: CircleMember[] }
  is_pay?: 0 | 1
  /** The owner has blocked the viewer from taking part. */
  is_shut_out?: Flag
  /** The yearly price in coins. */
  pay_number?: number
  pay_type?: MembershipTerm
  is_join?: Flag
  circles_user_model?: CircleMember
  config_model?: Partial<CircleConfig>
  number_people?: number
  heat?: number
  article_sum?: number
  question_sum?: number
  essence_sum?: number
  week_article_num?: number
  start_time?: string
  end_time?: string
  expiration_date?: string
  is_expiration?: (typeof circleService)[keyof typeof circleService]
  expiration_day?: number
  is_expiration_tips?: Flag
  user_renew?: (typeof renewalNeed)[keyof typeof renewalNeed]
  user_renew_day?: number
  is_manage_column?: Flag
  is_create_clock?: Flag
  is_create_homework?: Flag
  is_formal_operate?: Flag
  is_circles_user_num?: Flag
  is_article_sum?: Flag
  CirclesUserCount?: number
  alarm_clock_article_quantity?: number
  question_list?: { avatar: string }[]
  article?: CircleArticle[]
  created_at?: string
}

export interface CircleLabel {
  id: Id
  title: string
  is_all?: 0 | 1
  is_subject?: 0 | 1
  type?: (typeof labelType)[keyof typeof labelType]
}

export interface PostChoices {
  /** One of `contentKind`. */
  is_original: number
  theme_ids: Id[]
  remark: string
  /** "YYYY-MM-DD HH:mm". Empty to publish at once. */
  publish_time: string
  address_name: string
  address: string
  lng: number | string
  lat: number | string
}

export interface CircleArticle extends Partial<PostChoices> {
  id: Id
  circle_id: Id
  /** The writer's user id. */
  uid?: Id
  /** One of `postType`. */
  type?: number
  content: string
  introduction?: string
  images?: string[]
  attachments?: string[]
  label_data?: CircleLabel[]
  task_id?: Id
  task_data?: { id: Id; introduction?: string }
  question_data?: { answer_circles_user_model?: CircleMember }
  punch_clock_id?: Id
  punch_clock_data?: { title: string }
  special_column_id?: Id
  /** What the viewer may do with the post: `id` can contain `MARK_ESSENCE`, `list` has names such as 置顶 or 删除. */
  role_list?: { id: number[]; list: { value: string }[] }
  is_join?: Flag
  is_like?: Flag
  is_collection?: Flag
  is_essence?: Flag
  is_top?: Flag
  is_manager?: Flag
  is_headgear?: Flag
  heat?: number
  anonymous?: Flag
  /** Absent on an anonymous post. */
  writer?: MemberSummary
  circles_user_id?: Id
  circles_user_model?: CircleMember
  circles_model?: Pick<Circle, 'id' | 'title'>
  article_comment?: { list: CircleComment[]; count: number }
  created_at?: string
  created_at_go?: string
}

export interface CircleComment {
  id: Id
  content: string
  created_at?: string
  is_delete?: Flag
  is_top?: Flag
  to_uid?: Id
  circles_user_model: CircleMember
  reply_person?: Pick<CircleMember, 'name'>
  son?: CircleComment[]
}

/** The body of `circleArticleCreate` and `circleArticleEdit`. Where the writer has chosen nothing, an id is 0 and a
 *  list is empty. */
export interface CircleArticleDraft extends PostChoices {
  circle_id: Id
  content: string
  images: string[]
  attachments: string[]
  types: number
  task_id: Id
  label_id: Id[]
  punch_clock_id: Id
  special_column_id: Id
}

/** A post that is being written, as the editor hands it to the pages that follow. */
export interface PostInWriting extends Partial<PostChoices> {
  /** The text's key, see `NewsInWriting`. */
  writing: string
  content: string
  images: string[]
  attachments: string[]
  /** 0 for a new post. */
  circles_article_id: Id
  circles_id?: Id
  /** One of `writingKind`. */
  circleType: number
  label_id: Id[]
  /** 3: a new assignment. 4: a new answer to an assignment. 1: anything else. These codes differ from those of
   *  `writingKind`. */
  types: number
  special_column_id?: Id
  task_id?: Id
  punch_clock_id?: Id
  /** Set when the question being edited was asked anonymously. */
  anonymous?: Flag
}

export interface CircleHomework {
  id: Id
  introduction: string
}

export interface CircleClock {
  id: Id
  title: string
  description?: string
  end_date?: string
  number_people?: number
  head_portrait?: string[]
  is_today?: Flag
}

export interface CircleColumn {
  id: Id
  title: string
  column_name?: string
  release?: Pick<CircleArticle, 'id'>[]
}

export interface CircleMenu {
  id: Id
  title: string
  is_show: 0 | 1
}

/** Without a price there is nothing to pay. */
export interface CircleOrder {
  id: Id
  price?: number
}

export interface CircleQuestionAllowance {
  /** -1: no limit. */
  free_question_times: number
  question_times: number
  anonymous_question: 0 | 1
}

/** An entry of the viewer's history, collection or likes. */
export interface CircleArticleEntry {
  id: Id
  article_id: Id
  CirclesArticleModel: CircleArticle
}

export interface CircleCommentEntry extends CircleArticleEntry {
  content: string
  created_at: string
  circles_user_model: CircleMember
}

/** A report of a post (`circle_id` is 0) or of a circle (`article_id` is 0). */
export interface CircleReport {
  article_id: Id
  circle_id: Id
  argument_type: string
  reason_type: string
  describe: string
  enclosure: string[]
}

export interface CircleReportEntry extends CircleReport {
  id: Id
  created_at: string
  CircleModel?: Pick<Circle, 'avatar' | 'title'>
  CirclesArticleModel?: Pick<CircleArticle, 'introduction'>
}

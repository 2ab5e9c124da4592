import type { Flag, Id } from './answer'
import type { FeedItem } from './feed'
import type { NewsTag } from './news'
import type { Agency, Person, ShownQualification } from './user'

export interface NewsCounts {
  news_article_count: number
  news_vedio: number
  news_microArticle: number
  news_discussion: number
  circle_count: number
  house_count: number
  news_count: number
}

export interface PersonalHomepage extends NewsCounts {
  user: Person
  /** The account number that the homepage shows. */
  u_number: string
  nickname: string
  follow_count: number
  fans_count: number
  fabulous: number
  /** 1: neither follows the other. 2: this person follows the viewer. 3: the viewer follows this person. 4: both. */
  is_subscribed: number
  introduction?: string
  sex?: number
  school?: string
  profession?: string
  background?: string
  qualification?: ShownQualification | null
  tag?: NewsTag[]
}

export interface AgencyHomepage
  extends NewsCounts, Pick<Agency, 'id' | 'uuid' | 'PPMC' | 'avatar' | 'mechanism_type' | 'mechanism_name' | 'hots'> {
  mechanism_number: string
}

/** `ZYDL`, `ZFS`, `ZSY`: all reads, fans and income. `ZRYDL`, `ZRZFSS`, `ZRSY`: by how much they rose yesterday. */
export interface CreatorSummary {
  ZYDL: number
  ZRYDL: number
  ZFS: number
  ZRZFSS: number
  ZSY: number
  ZRSY: number
}

/** The status filter of the creator centre. */
export const workStatus = { all: 0, published: 1, refused: 2, scheduled: 3, reported: 4 } as const

/** Shown in place of a figure that has not been calculated yet. */
export const PENDING = '待更新'
export type Statistic = number | typeof PENDING

/** The app calculates 点击率 (`DJL`), 互动率 (`PJYDSC`) and 净增粉丝数 (`JZFSS`) from the other fields.
 *  It reads these three fields only to see whether a figure is still `PENDING`. */
export type WorkStatistics = Partial<
  Record<
    | `${'show' | 'pv' | 'fans_show' | 'fans_pv' | 'add_fans' | 'sub_fans'}_number`
    | `${'comment' | 'like' | 'share' | 'collection' | 'reward' | 'pay'}_number`
    | 'create_income'
    | 'reward_money'
    | 'pay_money'
    | 'DJL'
    | 'PJYDSC'
    | 'JZFSS',
    Statistic
  >
>

export const AGE_BANDS = ['80前', '80后', '90后', '00后', '10后']

export interface WorksFigures {
  show: number
  preview: number
  fans_show: number
  fans_preview: number
}

export interface FansFigures {
  sum: number
  rose_lose: number
  rose: number
  lose: number
  active: number
}

/** `title` is the date, or the name of a group of fans such as "80后". */
export type Titled<T> = T & { title: string }

export interface FansFeature {
  sex: Titled<{ sum: number }>[]
  age: Titled<{ sum: number }>[]
  region: Titled<{ sum: number }>[]
}

/** The figures on both pages 数据助理, named by pinyin initials. */
export type AssistantField =
  'ZRZXL' | 'ZRYDL' | 'FSYDL' | 'ZRDZL' | 'ZRPLL' | 'ZRJZFS' | 'ZRZFSS' | 'ZRHYFSS' | 'ZRHYFSZB'
/** `LLFX`: the reads or the fans of each day, depending on the tab. `XGFB`, `NLFB`, `DYFB`: the fans by sex, age and
 *  region. */
export type AssistantFigures = Partial<
  Record<AssistantField, number | string> & Record<'LLFX' | 'XGFB' | 'NLFB' | 'DYFB', Titled<{ sum: number }>[]>
>

export interface RewardIncome {
  sum: number
  yesterday: number
  map_data: Titled<{ price: number }>[]
}

export interface RegionMonth {
  newHouseCount: number
  viewCount: number
  newUserCount: number
}

export interface RegionFigures extends RegionMonth {
  /** In 万元 a square metre. */
  currentMothAveragePrice: number
  /** The change since the month before, and since the same month of the year before, as fractions. */
  averagePriceRate: number
  averagePriceRateYear: number
}

/** One of the author's circle posts. */
export interface CircleWork {
  id: Id
  content: string
  cover: string[]
  files?: string[]
  charge_price?: number
  writer: Person
  circle: { name: string; hots?: number }
}

/** `is_release` in the author's own lists. */
export const workState = { scheduled: 1, published: 2 } as const

/** An item in the list of an author's works, of a collection (合集) or of a topic. */
export interface Work extends FeedItem {
  uuid: string
  /** Greater than 0 while pinned. */
  time_sort: number
  show_number?: number
  pv_number?: number
  promote_number?: number
  video_time?: number
  is_release?: number
  /** The automatic text check has refused the work. */
  is_refused?: Flag
  user_tag_relation_model?: { id: Id } | null
}

/** A call for works on a subject, shown under 创作活动. */
export interface Activity {
  uuid: string
  title: string
}

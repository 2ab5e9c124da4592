import type { Id } from './answer'
import type { NewsTag } from './news'
import type { Agency, Person, Qualification } from './user'

/** How many items of each kind a homepage holds. */
interface NewsCounts {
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
  /** The account number that the page shows; the chat number is the one in `user`. */
  u_number: string
  nickname: string
  follow_count: number
  fans_count: number
  fabulous: number
  /** How the viewer and this person follow each other, 1 to 4. */
  is_subscribed: number
  introduction?: string
  sex?: number
  school?: string
  profession?: string
  qualification?: Qualification | null
  tag?: NewsTag[]
}

export interface AgencyHomepage
  extends NewsCounts, Pick<Agency, 'id' | 'uuid' | 'PPMC' | 'avatar' | 'mechanism_type' | 'mechanism_name' | 'hots'> {
  mechanism_number: string
}

/** Totals of reads, fans and income, each with yesterday's figure. */
export interface CreatorSummary {
  ZYDL: number
  ZRYDL: number
  ZFS: number
  ZRZFSS: number
  ZSY: number
  ZRSY: number
}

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

/** A day's figures; `title` is the date. */
export type Daily<T> = T & { title: string }

export interface FansFeature {
  sex: Daily<{ sum: number }>[]
  age: Daily<{ sum: number }>[]
  region: Daily<{ sum: number }>[]
}

export interface RewardIncome {
  sum: number
  yesterday: number
  map_data: Daily<{ price: number }>[]
}

export interface RegionMonth {
  newHouseCount: number
  viewCount: number
  newUserCount: number
}

export interface RegionFigures extends RegionMonth {
  /** In 万元 a square metre. */
  currentMothAveragePrice: number
  /** Month on month and year on year, as fractions. */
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

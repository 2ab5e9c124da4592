import type { CircleArticle } from '@/model/circle'
import { readTime } from '@/utils/dates'

/** Whether a post waits for its time of publication. An unreadable time counts as future. */
export const isScheduled = ({ publish_time }: CircleArticle): boolean =>
  Boolean(publish_time) && !(Date.now() >= readTime(publish_time!))

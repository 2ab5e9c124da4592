import type { CircleArticle } from '@/model/circle'
import { readTime } from '@/utils/dates'

/** A post that waits for its time of publication. A time that can't be read has not come. */
export const isScheduled = ({ publish_time }: CircleArticle): boolean =>
  Boolean(publish_time) && !(Date.now() >= readTime(publish_time!))

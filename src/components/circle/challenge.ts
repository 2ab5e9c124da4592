import type { CircleClock } from '@/model/circle'
import { formatDate } from '@/utils/formatDate'

const ENDLESS = '0000-00-00'
export const lastDayOf = ({ end_date }: CircleClock) => (end_date === ENDLESS ? '' : (end_date ?? ''))

export const hasEnded = (challenge: CircleClock) =>
  lastDayOf(challenge) !== '' && lastDayOf(challenge) < formatDate(Date.now())

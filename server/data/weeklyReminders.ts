/** Reminds circle owners of their weekly plan of posts. */
import dayjs from 'dayjs'
import { callAt } from '../timers'
import { writtenInWeek } from './circlePosts'
import { clubs } from './circles'
import { notify } from './events'

const [MONDAY, FRIDAY] = [1, 5]

/** Mondays and Fridays at nine. */
export function nextReminder(now = Date.now()): number {
  const days = [MONDAY, FRIDAY, MONDAY + 7].map((day) => +dayjs(now).startOf('day').day(day).hour(9))
  return days.find((time) => time > now)!
}

export function remindOwners(): void {
  for (const one of clubs) {
    const written = writtenInWeek(one).length
    if (written < one.config.alarm_clock_article_quantity) notify('creationAlarm', one, written)
  }
}

function wait(): void {
  callAt(nextReminder(), () => {
    remindOwners()
    wait()
  })
}
wait()

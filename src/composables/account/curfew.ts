/** The dialogs of youth mode. A reminder to rest opens at every full hour, and from 22 to 6 also a dialog that leads
 *  to the page for ending youth mode. Nothing is blocked at night. */
import { passwordPage, passwordStep } from '@/model/payPassword'
import { modal } from '@/platform/dialogs'
import { push } from '@/platform/pages'
import { storedSession } from '@/store/session'

const HOUR = 3600000
const title = '青少年模式'

let first: ReturnType<typeof setTimeout> | undefined
let intervalId: ReturnType<typeof setInterval> | undefined

async function offerToClose() {
  await modal({
    title,
    content: '每日22时至次日早上6时宵禁时间，无法使用Quorvi',
    showCancel: false,
    confirmText: '关闭青少年模式',
  })
  await push(passwordPage(passwordStep.closeYouthMode))
}

async function checkTimeAndShowReminder() {
  if (!storedSession()?.userinfo?.is_youth_mode) return
  // A timer may fire a little before its hour.
  const now = new Date(Date.now() + 500)
  const curfew = now.getHours() >= 22 || now.getHours() < 6
  const asked = curfew && offerToClose()
  if (now.getMinutes() === 0 && now.getSeconds() === 0)
    void modal({ title, content: '凡事有度  过犹不及\n提醒诸君  劳逸结合', showCancel: false })
  await asked
}

/** To be called whenever the app is shown. */
export function setHourlyCheck(): void {
  clearTimeout(first)
  clearInterval(intervalId)
  const now = new Date()
  const past = now.getMinutes() * 60000 + now.getSeconds() * 1000 + now.getMilliseconds()
  first = setTimeout(() => {
    void checkTimeAndShowReminder()
    intervalId = setInterval(() => void checkTimeAndShowReminder(), HOUR)
  }, HOUR - past)
}

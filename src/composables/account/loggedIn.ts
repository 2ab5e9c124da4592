/** What follows a login: the session begins, and the login's page leads on. */
import type { LoginAnswer } from '@/model/user'
import { bus, useBus } from '@/platform/bus'
import { ShowToast } from '@/platform/dialogs'
import { isPageAddress, openPages, pageTraces, usePage, type PageInstance } from '@/platform/pages'
import { clearAbove } from '@/platform/present'
import { someoneTypedBelow } from '@/platform/typed'
import { startSession } from '@/store/logInOut'
import { storedSession } from '@/store/session'
import { openUniImMessage } from '../chat/chat'
import { someoneTypedOnResting } from '../keptInput'

const HOME = '/pages/home/homePage/index'

/** Takes the answer to a login of this page. After the page has been left, another login made since then stays. */
export function logInFrom(page: PageInstance, answer: LoginAnswer): void {
  if (!openPages().includes(page) && storedSession()) return
  startSession(answer)
  openUniImMessage()
  ShowToast('登录成功')
}

/** For the login's page: leads on as soon as somebody is logged in, in whatever way or tab. Answers how to do so at once. */
export function useWayOn(): () => Promise<boolean> {
  const { back, replace, query } = usePage()

  /** To the home page from within the app; to the page that a link named, if one has led here. */
  function leadOn() {
    const { asked } = query
    if (typeof asked === 'string' && isPageAddress(asked)) return replace(asked)
    if (someoneTypedOnResting()) return back()
    const pages = pageTraces()
    const below = pages.at(-2)?.address
    const byLink = !pages[0]!.address.startsWith(HOME) || pages.some(({ linked }) => linked)
    return below && isPageAddress(below) && byLink ? replace(below, {}, 2) : replace(HOME)
  }

  useBus('sessionChange', () => {
    if (!storedSession()) return
    // Another tab may have logged in while the carrier's screen lay over this page.
    clearAbove()
    // A form that was being filled in when the login became necessary is gone back to.
    const left = someoneTypedBelow() ? back() : leadOn()
    void left.then(() => bus.emit('infoFormShow', { data: true }))
  })
  return leadOn
}

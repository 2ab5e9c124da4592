/** What follows a login: the session begins, and the login page opens the next page. */
import type { LoginAnswer } from '@/model/user'
import { bus, useBus } from '@/platform/bus'
import { ShowToast } from '@/platform/dialogs'
import { isPageAddress, openPages, pageTraces, usePage, type PageInstance } from '@/platform/pages'
import { closeAllScreens } from '@/platform/present'
import { hasTypedPageBelow } from '@/platform/typed'
import { startSession } from '@/store/logInOut'
import { storedSession } from '@/store/session'
import { openUniImMessage } from '../chat/chat'
import { hasInputBelow } from '../keptInput'

const HOME = '/pages/home/homePage/index'

/** Starts the session after a login on this page. If the page is closed by now and the user has logged in elsewhere,
 *  that login stays. */
export function logInFrom(page: PageInstance, answer: LoginAnswer): void {
  if (!openPages().includes(page) && storedSession()) return
  startSession(answer)
  openUniImMessage()
  ShowToast('登录成功')
}

/** For the login page: opens the next page as soon as the user logs in, even in another tab. Call the returned function
 *  if the user is logged in already. */
export function useOpenAfterLogin(): () => Promise<boolean> {
  const { back, replace, query } = usePage()

  /** Opens `asked`: a page that needed the login when it was opened by a link or reloaded. Without one it goes back if
   *  an earlier page holds unsent input. If none does, it opens the page before anew for users who came by a link, and
   *  the home page for all others. */
  function leadOn() {
    const { asked } = query
    if (typeof asked === 'string' && isPageAddress(asked)) return replace(asked)
    if (hasInputBelow()) return back()
    const pages = pageTraces()
    const below = pages.at(-2)?.address
    const byLink = !pages[0]!.address.startsWith(HOME) || pages.some(({ linked }) => linked)
    return below && isPageAddress(below) && byLink ? replace(below, {}, 2) : replace(HOME)
  }

  useBus('sessionChange', () => {
    if (!storedSession()) return
    // The user may have logged in in another tab, while the carrier's login screen lay over this page.
    closeAllScreens()
    const left = hasTypedPageBelow() ? back() : leadOn()
    void left.then(() => bus.emit('infoFormShow', { data: true }))
  })
  return leadOn
}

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

/** Starts the session after a login on `page`. If this page is closed by now and another login has started a session,
 *  that session stays. */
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

  /** Leaves the login page. The first case that applies decides where to:
   *  - A link or a reload started the app on a page that needs the login: opens this page, `asked`.
   *  - An earlier page holds unsent input: goes back.
   *  - The user came by a link: opens the previous page anew, so that it loads for the logged-in user.
   *  - Otherwise: opens the home page. */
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
    // Closes the carrier's login screen: it still covers this page if the user has logged in in another tab.
    closeAllScreens()
    const left = hasTypedPageBelow() ? back() : leadOn()
    void left.then(() => bus.emit('infoFormShow', { data: true }))
  })
  return leadOn
}

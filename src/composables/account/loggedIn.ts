/** What follows a login: the session begins, and the login page opens the next page. */
import { QUIET } from '@/api/client'
import { exitLogin } from '@/api/user'
import type { LoginAnswer } from '@/model/user'
import { bus, useBus } from '@/platform/bus'
import { modal, ShowToast } from '@/platform/dialogs'
import {
  isPageAddress,
  openPages,
  pageTraces,
  usePage,
  type PageInstance,
  type PagePath,
  type PageTrace,
  type Query,
  type Target,
} from '@/platform/pages'
import { closeAllScreens } from '@/platform/present'
import { hasTypedPageBelow } from '@/platform/typed'
import { previousUser, startSession } from '@/store/logInOut'
import { storedSession } from '@/store/session'
import { hasInputBelow } from '../keptInput'
import { handed, text } from '../query'
import { unsentWarning } from './unsentWarning'

const HOME = '/pages/home/homePage/index'

/** Starts a session when the server has accepted a login on `page`. If this would delete unsent input of the phone's
 *  previous user, it asks first. If the page is closed by then and the user is already logged in, the existing session
 *  stays. Returns whether a user is logged in. */
export async function logInFrom(page: PageInstance, answer: LoginAnswer): Promise<boolean> {
  if (!openPages().includes(page) && storedSession()) return true
  if (!(await mayReplaceUser(answer))) {
    // Otherwise the server would send this account's push messages to the phone.
    exitLogin(undefined, { ...QUIET, login: answer.token }).catch(() => {})
    return false
  }
  startSession(answer)
  ShowToast('登录成功')
  return true
}

async function mayReplaceUser({ data }: LoginAnswer): Promise<boolean> {
  const previous = previousUser(data?.id)
  const warning = previous && unsentWarning('登录', previous)
  const question = `这台手机上次登录的是另一个账号。${warning}确定要登录账号“${data?.nickname}”吗？`
  return !warning || (await modal({ content: question })).confirm
}

const targetOf = ({ address = '', records }: Partial<PageTrace> = {}): Target | undefined =>
  isPageAddress(address) ? { path: address as PagePath, query: records } : undefined

/** The page to open after the login, from the query of a login page: its address `asked`, and the records that this
 *  address can't carry. */
export const askedPage = ({ asked, records }: Query): Target | undefined =>
  targetOf({ address: text(asked), records: handed<Query>()(records) })

/** For the login page: opens the next page as soon as the user logs in, even in another tab. Call the returned function
 *  if the user is logged in already. */
export function useOpenAfterLogin(): () => Promise<boolean> {
  const { back, replace, query } = usePage()

  /** Leaves the login page. The first case that applies decides where to:
   *  - `asked` is set, because a link or a reload led to a page that needs a login: opens that page.
   *  - After a reload, a page below the login page has unsent input: goes back, so that the input isn't lost.
   *  - The user has opened a link to the app: reloads the page below the login page for the logged-in user.
   *  - Otherwise: opens the home page. */
  function leadOn() {
    const asked = askedPage(query)
    if (asked) return replace(asked)
    if (hasInputBelow()) return back()
    const pages = pageTraces()
    const below = targetOf(pages.at(-2))
    const byLink = !pages[0]!.address.startsWith(HOME) || pages.some(({ linked }) => linked)
    return below && byLink ? replace(below, {}, 2) : replace(HOME)
  }

  useBus('sessionChange', () => {
    if (!storedSession()) return
    // After a login in another tab, the carrier's login screen still covers this page.
    closeAllScreens()
    const left = hasTypedPageBelow() ? back() : leadOn()
    void left.then(() => bus.emit('infoFormShow', { data: true }))
  })
  return leadOn
}

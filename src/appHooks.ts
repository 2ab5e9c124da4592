/** The hooks for the whole app: what happens at its start, and whenever it is shown or hidden. */
import { updateUserInfo, updateUserInfoPerson } from '@/composables/account/account'
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { badge } from '@/platform/device'
import { modal } from '@/platform/dialogs'
import { insist } from '@/platform/late'
import { currentPage } from '@/platform/pages'
import { watchOtherTabs } from '@/platform/otherTabs'
import { storage } from '@/platform/storage'
import { systemInfo } from '@/platform/system'
import { hasTypedPage, watchTyping } from '@/platform/typed'
import { useStore } from '@/store'
import { Viflogin } from '@/store/login'
import { followSession, forgetReason, restartReason, storedSession } from '@/store/session'
import { LONG_ABSENCE } from './askAhead'

/** The background script loads 1.5 s after the start, so that it doesn't delay the first screen. */
const firstScreen = new Promise((drawn) => setTimeout(drawn, 1500))
const background = () => firstScreen.then(() => insist(() => import('./background')))

/** Resolves when `input.ts` may load: after the first feed card, when a page other than the home page opens, or with the
 *  first tap. It's a second after the start at the latest. */
const timeForInput = new Promise<void>((come) => {
  bus.once('loadInput', come)
  setTimeout(come, 1000)
})
/** The last tap before `input.ts` has loaded. */
let earlyTap: MouseEvent | undefined
function noteEarlyTap(event: MouseEvent) {
  // An event forgets its path after its last listener, and `ignoreStrayTaps` needs it.
  const path = event.composedPath()
  earlyTap = Object.assign(event, { composedPath: () => path })
  bus.emit('loadInput')
}

function onLaunch() {
  followSession()
  const session = storedSession()
  if (session) {
    useStore().setUser(session)
    void updateUserInfo({ quiet: false })
  }
  addEventListener('click', noteEarlyTap, true)
  void timeForInput
    .then(() => insist(() => import('./input')))
    .then(({ setUpInput }) => {
      removeEventListener('click', noteEarlyTap, true)
      setUpInput(earlyTap)
    })
  void background().then(({ hearPushes, resumeChats, useSocket }) => {
    useSocket().websocketInit()
    resumeChats()
    hearPushes()
  })
  setTimeout(() => updateUserInfoPerson().catch(() => {}), 500)
  storage.set('isUpdate', 0)
  badge.set(0)
}

let launched = false

function onShow() {
  const firstShow = !launched
  launched = true
  void background().then(({ setHourlyCheck }) => setHourlyCheck())
  if (storage.lasting && !hasTypedPage() && Date.now() - Number(storage.get('hideTime') || 0) > LONG_ABSENCE) {
    storage.set('hideTime', Date.now())
    // A shared link that has just been opened must survive the restart.
    app.restart({ keepAddress: firstShow })
    return
  }
  const reason = firstShow && restartReason()
  if (reason) void modal({ title: '温馨提示', content: reason, showCancel: false }).then(forgetReason)
  const store = useStore()
  const scale = Number(storage.get('fontScale'))
  store.setFontScale(scale > 0 ? scale : 1)
  void background().then(({ copyInfoDispose }) => copyInfoDispose())
  store.setSystemLog(systemInfo())
}

const isChatting = () => /\/(chat|IM)\//.test(currentPage()?.route ?? '')

const MINUTE = 60_000
let renewed = 0
/** Called when a chat connection can't be opened, perhaps because the user's token has expired. An API call renews an
 *  expired token, so this function makes one. */
function renewForChats() {
  if (!storedSession() || Date.now() - renewed < MINUTE) return
  renewed = Date.now()
  // If the session has expired, a request opens the login page, unless the request is quiet. On a chat page this
  // request must open it, since chats rarely send another one. On other pages the next request opens it.
  void updateUserInfo({ quiet: !isChatting() })
}

export function setUpAppHooks(): void {
  bus.on('socketRefused', renewForChats)
  // Another tab has found that the session has expired. A chat page opens the login page at once, since it may send no
  // request for a long time. Other pages open it when they next need a login.
  bus.on('sessionLapsed', () => isChatting() && Viflogin())
  watchTyping()
  watchOtherTabs()
  app.onLaunch(onLaunch)
  app.onShow(onShow)
  app.onHide(() => storage.set('hideTime', Date.now()))
}

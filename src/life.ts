/** The app-wide hooks: restoring the session, push messages, a restart after a long absence, the curfew, invitations. */
import { updateUserInfo, updateUserInfoPerson } from '@/composables/account/account'
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { badge } from '@/platform/device'
import { modal } from '@/platform/dialogs'
import { currentPage } from '@/platform/pages'
import { notify, push } from '@/platform/push'
import { storage } from '@/platform/storage'
import { systemInfo } from '@/platform/system'
import { someoneTyped, watchTyping } from '@/platform/typed'
import { useStore } from '@/store'
import { followSession, forgetReason, restartReason, storedSession } from '@/store/session'
import { ABSENCE } from './askAhead'

const background = () => import('./background')

/** Marks the messages of the hosted messaging service, whose own client shows them. */
const IM_MESSAGE = 'im'

const MESSAGE_CENTRE = 'pages/IM/conversations/conversations'

/** Whoever has the conversation open sees the message there, and the hosted service's message centre rings by itself.
 *  Other pages don't show what is new. */
function isInView(address = ''): boolean {
  const [path = '', peer = ''] = address.split('?')
  const { route = '', rawQuery = '' } = currentPage() ?? {}
  if (document.hidden || !path.includes('/chat/')) return false
  if (path === `/${route}`) return rawQuery.split('&').includes(peer)
  return route === MESSAGE_CENTRE && path.startsWith('/pages/IM/')
}

function onLaunch() {
  followSession()
  const session = storedSession()
  if (session) {
    useStore().setUser(session)
    void updateUserInfo({ quiet: false })
  }
  void background().then(({ ignoreStrayTaps, openUniImMessage, tidyFields }) => {
    ignoreStrayTaps()
    tidyFields()
    openUniImMessage()
  })
  setTimeout(() => updateUserInfoPerson().catch(() => {}), 500)
  try {
    storage.get('seeFile')
  } catch {
    storage.set('seeFile', [])
  }
  storage.set('isUpdate', 0)

  push.onClick(async ({ path, id }) => (await import('@/composables/notice')).openNotice(path, id))
  push.onMessage((payload) => {
    const { title, content, path, type } = payload
    if (title && type !== IM_MESSAGE && !isInView(path)) notify({ title, content, payload })
  })
  badge.set(0)
}

let launched = false

function onShow() {
  const firstShow = !launched
  launched = true
  // The first screen has the connections to itself.
  setTimeout(push.listen, 2000)
  void background().then(({ setHourlyCheck }) => setHourlyCheck())
  if (storage.lasting && !someoneTyped() && Date.now() - Number(storage.get('hideTime') || 0) > ABSENCE) {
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

const MINUTE = 60_000
let renewed = 0
/** Asking for the user's record renews the credential, with which the chats then come back by themselves. */
function renewForChats() {
  if (!storedSession() || Date.now() - renewed < MINUTE) return
  renewed = Date.now()
  void updateUserInfo()
}

export function setUpLife(): void {
  bus.on('socketRefused', renewForChats)
  watchTyping()
  app.onLaunch(onLaunch)
  app.onShow(onShow)
  app.onHide(() => {
    storage.set('hideTime', Date.now())
    push.pause()
  })
}

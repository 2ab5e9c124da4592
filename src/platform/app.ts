/** The app's life: launch, show and hide, restart and quit. */
import { currentPage, hidePage, showPage } from './pages'

type Hook = () => void
const hooks: Record<'launch' | 'show' | 'hide', Hook[]> = { launch: [], show: [], hide: [] }

let foreground = true
let covered = 0
let ending = false

const run = (name: keyof typeof hooks) => {
  for (const call of hooks[name]) call()
}

function visibilityChanged() {
  if (covered || ending) return
  const visible = document.visibilityState === 'visible'
  if (visible === foreground) return
  foreground = visible
  if (visible) {
    run('show')
    if (!ending) showPage(currentPage())
  } else {
    hidePage(currentPage())
    run('hide')
  }
}

export const app = {
  onLaunch: (call: Hook) => void hooks.launch.push(call),
  onShow: (call: Hook) => void hooks.show.push(call),
  onHide: (call: Hook) => void hooks.hide.push(call),
  /** Returns false if one of the hooks has restarted or quit the app. */
  start(): boolean {
    run('launch')
    run('show')
    document.addEventListener('visibilitychange', visibilityChanged)
    // Some browsers send no `visibilitychange` when the app is left for another address.
    window.addEventListener('pagehide', () => !ending && run('hide'))
    return !ending
  },
  restart({ keepAddress = false } = {}): void {
    ending = true
    if (!keepAddress) history.replaceState(history.state, '', location.pathname + location.search)
    location.reload()
  },
  quit(): void {
    ending = true
    // `held` means that the app has two history entries: see address.ts.
    history.go(history.state === 'held' ? -2 : -1)
    document.body.innerHTML = '<p class="platform-quit">已退出</p>'
  },
  /** Runs `work`, which may open a file chooser, a camera or a permission prompt over the app. Meanwhile the `hide` and
   *  `show` hooks don't run, since the user hasn't left the app. */
  async covered<T>(work: () => Promise<T>): Promise<T> {
    covered++
    try {
      return await work()
    } finally {
      setTimeout(() => covered--, 500)
    }
  },
}

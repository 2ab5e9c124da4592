import './styles/tokens.css'
import './styles/app.css'
import { createApp } from 'vue'
import { setUpClient } from '@/api/client'
import { bindAddress, openFirstPage } from '@/platform/address'
import { app } from '@/platform/app'
import { insist } from '@/platform/late'
import { frameApp, isWide } from '@/platform/phoneFrame'
import { isComputer } from '@/platform/system'
import { hasTypedPage } from '@/platform/typed'
import { pinia } from '@/store'
import { tabIdentity, mayResume } from '@/store/session'
import { mendBrokenImages } from '@/utils/image'
import App from './App.vue'
import { setUpAppHooks } from './appHooks'
import { setUpNavigation } from './navigation'
import { ENTRY } from './pages'

function start() {
  setUpNavigation()
  setUpClient()
  setUpAppHooks()
  mendBrokenImages()
  if (!app.start()) return
  const root = createApp(App).use(pinia)
  // Errors in components are reported like all uncaught errors. By default the built app would only log them.
  root.config.errorHandler = reportError
  root.mount('#app')
  bindAddress()
  openFirstPage(`/${ENTRY}`, tabIdentity, mayResume)
  // A mouse may be connected later.
  const mouse = matchMedia('(any-pointer: fine)')
  const hear = () => void (mouse.matches && insist(() => import('@/platform/laptop')))
  hear()
  mouse.addEventListener('change', hear)
}

if (isWide()) frameApp()
else {
  if ('canParse' in URL && 'role' in Element.prototype) start()
  // Browsers without `at` are too old. They keep the logo, with the line `.too-old` below it.
  else if ('at' in []) void insist(() => import('./olderBrowsers')).then(start)
  // When the window becomes large, the app restarts in a frame of a phone's size, unless something was typed on an open
  // page. It doesn't when a phone is unfolded, since its user would lose the place in an article or video.
  const grown = () => isWide() && isComputer() && !hasTypedPage() && app.restart({ keepAddress: true })
  window.addEventListener('resize', grown)
}

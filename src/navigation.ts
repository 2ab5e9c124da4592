/** Sets up the page stack: the table of pages, the login guard and the handling of errors. */
import type { Component } from 'vue'
import { app } from '@/platform/app'
import { ShowToast } from '@/platform/dialogs'
import { NoAnswer } from '@/platform/failure'
import { fetchCode } from '@/platform/late'
import { currentPage, recordsIn, replaceAll, router, setPageTable, type PageRecord } from '@/platform/pages'
import { writeQuery } from '@/platform/query'
import { storage } from '@/platform/storage'
import { isLoggedIn } from '@/store/login'
import { ENTRY, HOME, pages } from './pages'
import Splash from './pages/home/homePage/guide.vue'
import Home from './pages/home/homePage/index.vue'
import { pause } from './utils/pause'

/** The components of pages that have loaded, by path. The splash page and the home page come with the app's main code,
 *  so they open without delay. */
const loaded: Record<string, Component> = { [ENTRY]: Splash, [HOME]: Home }
const pageFiles = () => import('./pageFiles')
const load = async (path: string) => (loaded[path] ??= await fetchCode(async () => (await pageFiles()).loadPage(path)))

export const pageTable: PageRecord[] = pages.map((entry) => ({ ...entry, load: () => load(entry.path) }))

export function setUpNavigation(): void {
  setPageTable(pageTable)
  setTimeout(() => pageFiles().catch(() => {}), 1000)

  router.guard = async (to, from, query) => {
    if (from?.route === 'pages/webview/webview' && to.path === ENTRY) {
      storage.set('advertLook', 1)
      return pause(100)
    }
    if (!to.meta.needLogin || isLoggedIn()) return undefined
    if (from?.route !== 'pages/login/phone') setTimeout(() => ShowToast('你当前没有登录请先登录！'), 200)
    if (from) return { name: 'phone' }
    // The page was asked for by a link or a reload, and opens after the login.
    return { name: 'phone', params: { asked: `/${to.path}?${writeQuery(query)}`, records: recordsIn(query) } }
  }

  router.onError = ({ type, error }) => {
    if (type === 3) {
      router.$lockStatus = false
      const route = currentPage()?.route
      if (route === ENTRY) app.quit()
      // Going back from the lowest page opens the home page. On the home page itself it does nothing.
      else if (route !== HOME) void replaceAll(`/${HOME}`)
    } else if (error instanceof NoAnswer) ShowToast('页面加载失败，请检查网络后重试')
  }
}

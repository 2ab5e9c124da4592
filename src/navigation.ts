/** What the app puts into the page stack: its table, the login guard and the error hook. */
import type { Component } from 'vue'
import { app } from '@/platform/app'
import { ShowToast } from '@/platform/dialogs'
import { NoAnswer } from '@/platform/failure'
import { fetchCode } from '@/platform/late'
import { currentPage, replaceAll, router, setPageTable, type PageRecord } from '@/platform/pages'
import { writeQuery } from '@/platform/query'
import { storage } from '@/platform/storage'
import { isLoggedIn } from '@/store/login'
import { ENTRY, HOME, pages } from './pages'
import Splash from './pages/home/homePage/guide.vue'
import Home from './pages/home/homePage/index.vue'
import { pause } from './utils/pause'

/** The pages whose code is here: they open within the tap itself. */
const loaded: Record<string, Component> = { [ENTRY]: Splash, [HOME]: Home }
const pageFiles = () => import('./pageFiles')
const load = async (path: string) => (loaded[path] ??= await fetchCode(async () => (await pageFiles()).loadPage(path)))

export const pageTable: PageRecord[] = pages.map((entry) => ({ ...entry, load: () => load(entry.path) }))

export function setUpNavigation(): void {
  setPageTable(pageTable)
  setTimeout(() => pageFiles().catch(() => {}), 1000)
  // Code that a dropped line kept from coming in advance Safari never asks for again, until something else has.
  addEventListener(
    'error',
    ({ target }) => {
      const { rel, href } = target as HTMLLinkElement
      if (rel === 'modulepreload') fetch(href).catch(() => {})
    },
    { capture: true },
  )

  router.guard = async (to, from, query) => {
    if (from?.route === 'pages/webview/webview' && to.path === ENTRY) {
      storage.set('advertLook', 1)
      return pause(100)
    }
    if (!to.meta.needLogin || isLoggedIn()) return undefined
    // Whoever turns the login down knows it.
    if (from?.route !== 'pages/login/phone') setTimeout(() => ShowToast('你当前没有登录请先登录！'), 200)
    // Who has come by a link gets to what it names.
    return from ? { name: 'phone' } : { name: 'phone', params: { asked: `/${to.path}?${writeQuery(query)}` } }
  }

  router.onError = ({ type, error }) => {
    if (type === 3) {
      router.$lockStatus = false
      const route = currentPage()?.route
      if (route === ENTRY) app.quit()
      // A page that was opened from a shared link has nothing below it, yet the reader has not finished with the app.
      else if (route !== HOME) void replaceAll(`/${HOME}`)
    } else if (error instanceof NoAnswer) ShowToast('页面加载失败，请检查网络后重试')
  }
}

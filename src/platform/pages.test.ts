// @vitest-environment happy-dom
import { createApp, defineComponent, h, onMounted, onUnmounted, ref, type Component } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import type { PageChannel } from './channel'
import { NoAnswer } from './failure'
import { useBackClose } from './overlays'
import PageStack from './PageStack.vue'
import {
  back,
  currentPage,
  onBackPress,
  onHide,
  onLoad,
  onReady,
  onShow,
  onUnload,
  opening,
  openPages,
  router,
  setPageTable,
  usePage,
  type NavOptions,
  type PageRecord,
} from './pages'
import * as pages from './pages'

// The paths are those of the tests' own page table.
type Open = (target: unknown, options?: NavOptions) => Promise<boolean>
const { push, replaceAll } = pages as Record<'push' | 'replaceAll', Open>
const replace: Open = (target) => (currentPage()!.replace as Open)(target)

let log: string[] = []
const note = (text: string) => void log.push(text)
const taken = () => log.splice(0)
const routes = () => openPages().map(({ route }) => route)

const logged = (name: string, more = () => {}): Component =>
  defineComponent({
    setup() {
      note(`${name} created`)
      onLoad(({ q }) => note(`${name} load${q ? ` ${JSON.stringify(q)}` : ''}`))
      onShow(() => note(`${name} show`))
      onReady(() => note(`${name} ready`))
      onHide(() => note(`${name} hide`))
      onUnload(() => note(`${name} unload`))
      onMounted(() => note(`${name} mounted`))
      onUnmounted(() => note(`${name} gone`))
      more()
      return () => h('p', name)
    },
  })

let held = false
const popup = ref(true)
const record = (path: string, component: Component, more: Partial<PageRecord> = {}): PageRecord => ({
  path,
  name: path,
  meta: {},
  window: {},
  load: async () => component,
  ...more,
})

setPageTable([
  record('a', logged('a')),
  record('b', logged('b')),
  record('c', logged('c')),
  record(
    'held',
    logged('held', () => onBackPress(() => held)),
  ),
  record(
    'popup',
    logged('popup', () => useBackClose(popup)),
  ),
  record('mine', logged('mine'), { meta: { needLogin: true } }),
  record('login', logged('login')),
  record('lost', logged('lost'), { load: () => Promise.reject(new NoAnswer('code', 'network')) }),
  record('stuck', logged('stuck'), { load: () => new Promise(() => {}) }),
  record('home', logged('home'), { window: { alone: true } }),
  record(
    'picker',
    defineComponent({
      setup() {
        const { channel } = usePage()
        onLoad(
          () => void back(1, { success: () => ['picked', 'later'].forEach((name) => channel.emit(name, 'house')) }),
        )
        return () => null
      },
    }),
  ),
])
document.body.innerHTML = '<div id="app"></div>'
createApp(PageStack).mount('#app')

beforeEach(async () => {
  router.guard = () => {}
  held = false
  await replaceAll('a')
  taken()
})

it('runs the hooks of a push, a return and a replacement in order', async () => {
  await push('/b?q=1', { success: () => note('success') })
  expect(taken()).toEqual(['a hide', 'b created', 'b load "1"', 'b show', 'b mounted', 'b ready', 'success'])

  await back(1, { success: () => note(`back on ${currentPage()!.route}`) })
  expect(taken()).toEqual(['b hide', 'b unload', 'b gone', 'a show', 'back on a'])

  await push('b')
  taken()
  await replace('c')
  expect(taken()).toEqual(['b hide', 'b unload', 'b gone', 'c created', 'c load', 'c show', 'c mounted', 'c ready'])
  expect(routes()).toEqual(['a', 'c'])
})

it('closes several pages from the top, and shows only the last one', async () => {
  await push('b')
  await push('c')
  taken()
  await back(2)
  expect(taken().filter((line) => !line.endsWith('gone'))).toEqual(['c hide', 'c unload', 'b unload', 'a show'])
  await push('b')
  await push('c')
  taken()
  await replaceAll('b')
  expect(taken().slice(0, 4)).toEqual(['c hide', 'c unload', 'b unload', 'a unload'])
  await back(9)
  expect(routes()).toEqual(['b'])
})

it('queues calls made during a navigation, but ignores a double tap', async () => {
  await push('b')
  await push('c')
  void back()
  await back()
  expect(routes()).toEqual(['a'])
  void push('b')
  await push('b')
  expect(routes()).toEqual(['a', 'b'])
  await push('b')
  expect(routes()).toEqual(['a', 'b', 'b'])
})

it('sends a guest to the login page, also when going back', async () => {
  let loggedIn = true
  router.guard = ({ meta }) => (meta.needLogin && !loggedIn ? { name: 'login' } : undefined)
  await push('mine')
  await push('b')
  loggedIn = false
  await back()
  expect(routes()).toEqual(['a', 'login'])
  await back()
  expect(routes()).toEqual(['a'])
  await push('mine')
  expect(routes()).toEqual(['a', 'login'])
})

it('closes all pages that need a login when the login page is dismissed', async () => {
  await push('mine')
  await push({ path: 'mine', query: { again: 1 } })
  router.guard = ({ meta }) => (meta.needLogin ? { name: 'login' } : undefined)
  await push('login')
  await back()
  expect(routes()).toEqual(['a'])
})

it('asks before going back if the page requests it, but not before a replacement', async () => {
  await push('held')
  held = true
  await back()
  expect(routes()).toEqual(['a', 'held'])
  await replace('b')
  expect(routes()).toEqual(['a', 'b'])
})

it('closes a finished page even if the next one can’t be loaded', async () => {
  await push('b')
  expect(await replace('lost')).toBe(false)
  expect(routes()).toEqual(['a'])
  expect(await push('lost')).toBe(false)
  expect(routes()).toEqual(['a'])
})

it('gives up a page that is loading when the user goes back, and accepts the next tap', async () => {
  await push('b')
  const asked = push('stuck')
  await vi.waitFor(() => expect(opening.value).toBeTruthy())
  await back(1, {}, 'system')
  expect(await asked).toBe(false)
  expect(routes()).toEqual(['a', 'b'])
  await push('c')
  expect(routes()).toEqual(['a', 'b', 'c'])
})

it('closes a popup before its page on the system’s back, and ignores popups of pages below', async () => {
  await push('popup')
  await push('b')
  await back(1, {}, 'system')
  expect([routes(), popup.value]).toEqual([['a', 'popup'], true])
  await back(1, {}, 'system')
  expect([routes(), popup.value]).toEqual([['a', 'popup'], false])
  await back(1, {}, 'system')
  expect(routes()).toEqual(['a'])
})

it('reports going back from the last page, and a page that doesn’t exist', async () => {
  const onError = vi.spyOn(router, 'onError').mockImplementation(() => {})
  await back()
  expect(onError).toHaveBeenLastCalledWith(expect.objectContaining({ type: 3 }))
  expect(await push('/nowhere?x=1')).toBe(false)
  expect(routes()).toEqual(['a'])
})

it('closes all pages below a page that must stand alone', async () => {
  await push('b')
  await push('home')
  expect(routes()).toEqual(['home'])
})

it('passes records as copies, and sends messages also to an opener that listens later', async () => {
  const given = { list: [1, { deep: true }], none: undefined }
  await push({ path: 'b', query: { given } })
  const { query } = currentPage()!
  expect(query).toEqual({ given: { list: [1, { deep: true }] } })
  expect(query.given).not.toBe(given)
  await back()
  taken()

  const hear = (what: string) => note(`picked ${what} on ${currentPage()!.route}`)
  let channel: PageChannel | undefined
  await push('picker', { events: { picked: hear }, success: (opened) => (channel = opened.channel) })
  await vi.waitFor(() => expect(taken()).toContain('picked house on a'), 10_000)
  channel!.on('later', hear)
  expect(taken()).toEqual(['picked house on a'])
})

// @vitest-environment happy-dom
import { createApp, h, nextTick, ref, type Component } from 'vue'
import { expect, it, vi } from 'vitest'
import PagePopup from './PagePopup.vue'
import PageStack from './PageStack.vue'
import * as pages from './pages'

const show = ref(false)
const Page: Component & { __scopeId: string } = {
  __scopeId: 'data-v-list',
  setup: () => () =>
    h(
      'ul',
      h(
        'li',
        h(PagePopup, { show: show.value, 'onUpdate:show': (now) => (show.value = now) }, () => '内容'),
      ),
    ),
}

it('covers its page and not only the row that contains it, and closes before the page', async () => {
  pages.setPageTable(['below', 'list'].map((path) => ({ path, meta: {}, window: {}, load: async () => Page })))
  document.body.innerHTML = '<div id="app"></div>'
  createApp(PageStack).mount('#app')
  const open = pages.push as (target: string) => Promise<boolean>
  await open('below')
  await open('list')
  show.value = true
  await nextTick()
  const popup = () => document.querySelector('.page:last-child > .van-popup')
  await vi.waitFor(() => expect(popup()?.textContent).toBe('内容'))
  expect(popup()!.hasAttribute('data-v-list')).toBe(true)
  await pages.back(1, {}, 'system')
  expect([show.value, pages.currentPage()?.route]).toEqual([false, 'list'])
})

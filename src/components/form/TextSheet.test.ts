// @vitest-environment happy-dom
import { createApp, h, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { pageKey, type PageInstance } from '@/platform/pages'
import { pinia } from '@/store'
import TextSheet from './TextSheet.vue'

const nextTask = () => new Promise((resolve) => setTimeout(resolve))

it('sends once, keeps its text after a refusal, and closes when the text is accepted', async () => {
  const save = vi.fn().mockRejectedValueOnce({ message: '含有敏感词' }).mockResolvedValueOnce(false)
  const props = reactive({ show: true, value: '旧的', save })
  const host = document.createElement('div')
  const app = createApp(() => h(TextSheet, { ...props, 'onUpdate:show': (show) => (props.show = show) }))
  const page = {
    rawQuery: {},
    hooks: {},
    views: new Map(),
    lastViews: {},
    earlier: { value: undefined },
    say: vi.fn(),
    showBusy: () => () => {},
  }
  app.provide(pageKey, page as unknown as PageInstance)
  app.use(pinia).mount(host)
  await nextTask()
  const box = host.querySelector('textarea')!
  box.value = '新的'
  box.dispatchEvent(new Event('input'))
  props.value = '迟到的'

  for (const [attempt, staysOpen] of [true, true, false].entries()) {
    host.querySelector<HTMLElement>('.q-btn')!.click()
    host.querySelector<HTMLElement>('.q-btn')!.click()
    await nextTask()
    expect([save.mock.calls.length, save.mock.lastCall, props.show]).toEqual([attempt + 1, ['新的'], staysOpen])
  }
  app.unmount()
})

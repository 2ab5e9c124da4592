// @vitest-environment happy-dom
import { createApp, h, nextTick, reactive } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import PlatformScroll from './PlatformScroll.vue'

const events: string[] = []
const props = reactive({ refresherEnabled: true, refresherTriggered: false })
const hear = (name: string) => () => void events.push(name)

document.body.innerHTML = '<div id="app"></div>'
createApp(() =>
  h(PlatformScroll, {
    ...props,
    onRefresherpulling: hear('pulling'),
    onRefresherrefresh: hear('refresh'),
    onRefresherabort: hear('abort'),
    onScrolltolower: hear('end'),
  }),
).mount('#app')
const area = document.querySelector('.platform-scroll') as HTMLElement

const isOpen = () => area.querySelector<HTMLElement>('.refresher')!.style.height !== '0px'

const touch = (type: string, x: number, y: number) =>
  area.dispatchEvent(Object.assign(new Event(type, { cancelable: true }), { touches: [{ clientX: x, clientY: y }] }))
const drag = (x: number, y: number) => {
  touch('touchstart', 0, 0)
  touch('touchmove', x / 4, y / 4)
  touch('touchmove', x, y)
  touch('touchend', x, y)
  return [...new Set(events.splice(0))]
}

beforeEach(async () => {
  props.refresherTriggered = false
  await nextTick()
  events.length = 0
})

it('refreshes after a long pull, and stays open until the reload has ended', async () => {
  expect(drag(0, 60)).toEqual(['pulling', 'abort'])
  expect(drag(0, 200)).toEqual(['pulling', 'refresh'])
  expect(drag(0, 200)).toEqual([])
  props.refresherTriggered = true
  await nextTick()
  expect([events, isOpen()]).toEqual([[], true])
  props.refresherTriggered = false
  await nextTick()
  expect(isOpen()).toBe(false)
})

it('refreshes when code opens it, and ignores sideways and upward movements', async () => {
  props.refresherTriggered = true
  await nextTick()
  props.refresherTriggered = false
  await nextTick()
  expect(events.splice(0)).toEqual(['refresh'])
  expect(isOpen()).toBe(false)
  expect([drag(200, 60), drag(0, -200)]).toEqual([[], []])
})

it('reports its end once, and again after it has grown', () => {
  let height = 1000
  Object.defineProperties(area, { clientHeight: { value: 500 }, scrollHeight: { get: () => height } })
  const scroll = (top: number) => {
    area.scrollTop = top
    area.dispatchEvent(new Event('scroll'))
  }
  for (const top of [300, 460, 480, 500]) scroll(top)
  expect(events.splice(0)).toEqual(['end'])
  height = 1500
  for (const top of [600, 990, 1000]) scroll(top)
  expect(events.splice(0)).toEqual(['end'])
  // The height varies while the footer changes between "loading" and "failed".
  for (height of [1504, 1500, 1504, 1500, 1504]) scroll(1000)
  expect(events).toEqual(['end'])
})

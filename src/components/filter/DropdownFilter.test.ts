// @vitest-environment happy-dom
import { createApp, h, nextTick } from 'vue'
import { expect, it } from 'vitest'
import { pageKey, type PageInstance } from '@/platform/pages'
import { listingPoolQuery } from '@/tables/filters/query'
import { allData } from '@/tables/filters/workbench'
import type { Selection } from '@/tables/types'
import DropdownFilter from './DropdownFilter.vue'

it('reports tapped options at once, and a sheet with its typed range once it is confirmed', async () => {
  const reports: Selection[] = []
  const onSelect = (selection: Selection) => reports.push(selection)
  const app = createApp({ render: () => h(DropdownFilter, { filterData: allData, onSelect }) })
  app.provide(pageKey, { views: new Map(), lastViews: {} } as unknown as PageInstance)
  const host = document.createElement('div')
  app.mount(host)
  async function tap(...texts: string[]) {
    for (const text of texts) {
      const buttons = [...host.querySelectorAll('button')]
      buttons.findLast((one) => one.textContent!.replace(/已筛选.*/, '').trim() === text)!.click()
      await nextTick()
    }
  }
  async function type(label: string, text: string) {
    const input = host.querySelector<HTMLInputElement>(`[aria-label=${label}]`)!
    input.value = text
    input.dispatchEvent(new Event('input'))
    await nextTick()
  }
  const query = () => listingPoolQuery('all', reports.at(-1)!)

  await tap('状态', '上架', '更多', '南')
  await type('面积最小值', '60')
  await type('面积最大值', '90')
  expect([reports.length, query()]).toMatchObject([1, { status: 5, room_area: null, direction: null }])
  await tap('确认')
  expect([reports.length, query()]).toMatchObject([2, { status: 5, room_area: '60_90', direction: 2 }])
  await tap('更多', '重置', '确认')
  expect(query()).toMatchObject({ status: 5, room_area: null, direction: null })
  app.unmount()
})

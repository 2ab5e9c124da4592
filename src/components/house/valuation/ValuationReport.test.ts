// @vitest-environment happy-dom
import { createApp } from 'vue'
import { expect, it, vi } from 'vitest'
import type { ValuationResult } from './valuation'
import ValuationReport from './ValuationReport.vue'

vi.mock('@/components/chart/CustomCharts.vue', () => ({ default: { render: () => null } }))

it.each([
  [500, 488, '12万', false],
  [488, 500, '-12万', true],
])('a home worth %i万 after %i万 last month shows a change of %s', (price, lastPrice, change, falls) => {
  const result = { area_price_array: { price, lastPrice }, room_num: 2 } as ValuationResult
  const host = document.createElement('div')
  const app = createApp(ValuationReport, { result })
  app.mount(host)
  expect(host.querySelector('.estimate')!.textContent!.replace(/\s/g, '')).toBe(`约${price}万${change}比上月`)
  expect(!!host.querySelector('.change.down')).toBe(falls)
  app.unmount()
})

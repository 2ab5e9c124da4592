import { expect, it } from 'vitest'
import { contractUnitPrice } from './contract'

it.each([
  [1, 150, 100, '15000'],
  [1, '100', '89', '11235.96'],
  [2, 3000, 50, '2'],
  [2, 3000, '', ''],
] as const)('trade %s: %s for %s m² has the unit price "%s"', (type_flag, CJZJ, area, price) => {
  expect(contractUnitPrice({ id: 1, status: 1, type_flag, CJZJ, area })).toBe(price)
})

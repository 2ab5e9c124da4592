import { expect, it, vi } from 'vitest'
import { useReveal } from './useReveal'

const pageOf = (page: number) => ({ data: page > 2 ? [] : Array.from({ length: 10 }, (_, n) => page * 100 + n) })

it('loads a page only if fewer than three rows are left, and once for a double tap', async () => {
  const load = vi.fn(async (page: number) => pageOf(page))
  const { shown, status, more } = useReveal(load)
  const steps = []
  for (let tap = 0; tap < 4; tap++) {
    await Promise.all(tap === 3 ? [more(), more()] : [more()])
    steps.push([shown.value.length, load.mock.calls.length])
  }
  expect(steps).toEqual([
    [3, 1],
    [6, 1],
    [9, 1],
    [12, 2],
  ])
  while (status.value !== 'nomore') await more()
  expect(shown.value).toHaveLength(20)
})

it('loads the same page again after a failure, and leaves out filtered rows', async () => {
  const load = vi.fn(async (page: number) => pageOf(page)).mockRejectedValueOnce(new Error('offline'))
  const { shown, failed, more } = useReveal(load, (row) => row !== 101)
  await more()
  expect([failed.value, shown.value]).toEqual([true, []])
  await more()
  expect([failed.value, shown.value]).toEqual([false, [100, 102, 103]])
})

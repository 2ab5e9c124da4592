// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest'
import { longPress } from './longPress'

const at = (timeStamp: number, x = 0) =>
  ({ timeStamp, clientX: x, clientY: 0, isPrimary: true, button: 0 }) as PointerEvent

it('opens when the finger lifts after a long press without movement', () => {
  const open = vi.fn()
  const press = longPress(open, { release: 1000 })
  const short = () => press.pointerup(at(999))
  const moved = () => (press.pointermove(at(500, 11)), press.pointerup(at(1500)))
  const cancelled = () => (press.pointercancel(), press.pointerup(at(1500)))
  for (const end of [short, moved, cancelled]) {
    press.pointerdown(at(0))
    end()
  }
  expect(open).not.toHaveBeenCalled()

  press.pointerdown(at(0))
  press.pointermove(at(500, 9))
  press.pointerup(at(1000))
  expect(open).toHaveBeenCalledOnce()
})

it('swallows the click after a long press', () => {
  const press = longPress(() => {}, { release: 1000 })
  const tap = vi.fn()
  document.body.addEventListener('click', tap)
  press.pointerdown(at(0))
  press.pointerup(at(1000))
  document.body.click()
  expect(tap).not.toHaveBeenCalled()
  document.body.click()
  expect(tap).toHaveBeenCalledOnce()
})

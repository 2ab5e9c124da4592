import { expect, it, vi } from 'vitest'
import { recorder } from './sound'

it('opens the microphone once for two quick presses, and closes it', async () => {
  const live = new Set<object>()
  const openMicrophone = vi.fn(async () => {
    const track = { stop: () => live.delete(track) }
    live.add(track)
    return { getTracks: () => [track] }
  })
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: openMicrophone } })
  class Recorder extends EventTarget {
    static isTypeSupported = () => true
    mimeType = 'audio/webm'
    start() {}
    stop = () => this.dispatchEvent(new Event('stop'))
  }
  vi.stubGlobal('MediaRecorder', Recorder)
  const press = () => new Promise<void>((started) => recorder.start({ started, stopped() {}, failed() {} }))

  void press()
  recorder.stop()
  await press()
  expect(live.size).toBe(1)
  recorder.stop()
  expect([openMicrophone.mock.calls.length, live.size]).toEqual([1, 0])
})

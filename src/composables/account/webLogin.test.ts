import { expect, test, vi } from 'vitest'
import { webLoginCode } from './webLogin'

vi.mock('@/settings', () => ({ settings: { webHost: 'https://h5.quorvi.test' } }))

test.each([
  ['https://h5.quorvi.test/?qrCode=abc', 'abc'],
  ['https://h5.quorvi.test?qrCode=abc', 'abc'],
  ['https://h5.quorvi.test/?qrCode=', ''],
  ['https://h5.quorvi.test/?other=abc', undefined],
  // An address that only contains the app's own is no login code.
  ['https://evil.test/?to=https://h5.quorvi.test/?qrCode=abc', undefined],
  ['https://h5.quorvi.test.evil.test/?qrCode=abc', undefined],
  ['6901234567892', undefined],
])('%s', (text, code) => expect(webLoginCode(text)).toBe(code))

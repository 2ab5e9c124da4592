import { expect, test, vi } from 'vitest'
import { webLoginCode } from './webLogin'

vi.mock('@/settings', () => ({ settings: { webHost: 'https://h5.quorvi.test' } }))

test.each([
  ['https://h5.quorvi.test/?qrCode=abc', 'abc'],
  ['https://h5.quorvi.test?qrCode=abc', 'abc'],
  ['https://h5.quorvi.test/?qrCode=', ''],
  ['https://h5.quorvi.test/?other=abc', undefined],
  // An address of another host that contains the website's.
  ['https://evil.test/?to=https://h5.quorvi.test/?qrCode=abc', undefined],
  ['https://h5.quorvi.test.evil.test/?qrCode=abc', undefined],
  ['6901234567892', undefined],
])('%s', (text, code) => expect(webLoginCode(text)).toBe(code))

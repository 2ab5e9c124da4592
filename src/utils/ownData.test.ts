import { expect, it } from 'vitest'
import { cacheText, counterText, maskIdNumber, maskName, maskPhone } from './ownData'

it('shortens figures without rounding them up', () => {
  expect([undefined, 10000, 10001, 29999].map((count) => counterText(count))).toEqual(['0', '10000', '1万', '2万'])
  const sizes = [0, 1023, 1024, 1535, 1536, 1048575, 1048576, 5 * 1024 ** 3]
  expect(sizes.map(cacheText).join(' ')).toBe('0B 1023B 1KB 1.49KB 1.5KB 1023.99KB 1MB 5120MB')
})

it.each([
  [maskPhone, '13800000001', '13*******01'],
  [maskPhone, '5810234', '5810234'],
  [maskIdNumber, '35020319900101001X', '35**************1X'],
  [maskIdNumber, '3502**********1373', '35**************73'],
  [maskIdNumber, undefined, ''],
  [maskName, '陈一舟', '陈**'],
  [maskName, '陈', '陈'],
])('%o hides %s as %s', (mask, whole, shown) => expect(mask(whole)).toBe(shown))

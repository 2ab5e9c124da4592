// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { plainText } from './plainText'

it('extracts the text from HTML, also with a very long row of blanks', () => {
  expect(plainText('<p>一 </p> <p> 二&amp;三</p>')).toBe('一\n二&三')
  expect(plainText(`<b>一${' '.repeat(500_000)}二</b>`)).toHaveLength(500_002)
})

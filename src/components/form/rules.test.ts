/*
 * Checks which values a rule accepts, and how a stored choice leads back to its path in the option
 * tree. Storing that path again must give the same text.
 */
import { expect, it } from 'vitest'
import { findStored, storedForm } from './cascade'
import { failure, type Rule } from './rules'

const message = '不能为空'

// Each row holds a rule, values that pass and values that fail. An empty value skips the type
// check, so '' passes an optional number, while ' ' counts as written text and fails.
it.each<[string, Rule, unknown[], unknown[]]>([
  ['required text', { required: true, type: 'string' }, ['南', ' '], ['', null, undefined, [], 0]],
  ['required of any type', { required: true }, [0, false, '0'], ['', null, []]],
  ['numbers, which inputs store as text', { type: 'number' }, ['', 3, '118.6', '-2'], ['12a', NaN, ' ']],
  ['whole numbers', { type: 'integer', required: true }, [0, '12'], ['1.5', 1.5, '']],
  ['pictures', { type: 'array', required: true, min: 2 }, [['a', 'b']], [['a'], [], 'ab']],
  ['own checks', { validator: (value) => value !== '1' }, ['', '2'], ['1']],
])('checks %s', (_, rule, good, bad) => {
  for (const value of good) expect(failure(value, [{ ...rule, message }]), JSON.stringify(value)).toBeUndefined()
  for (const value of bad) expect(failure(value, [{ ...rule, message }]), JSON.stringify(value)).toBe(message)
})

it('finds a stored choice again and stores it the same way', () => {
  const options = [
    { name: '其他', value: '其他', children: [{ name: '其他', value: '其他' }] },
    { name: '1室', value: 1, children: [{ name: '2厅', value: 2, children: [{ name: '3卫', value: 3 }] }] },
  ]
  /** The path found, and what is stored for it. */
  const find = (stored: string, column: number, selectValue = 0, sign = '') => {
    // With `selectValue` 1 the stored text joins the values of all levels with `sign`, such as
    // '1,2,3'. With 0 it is the last value alone, here '3'.
    const form = { column, selectValue, sign }
    const path = findStored(stored, options, form)
    return path && [path.map(({ name }) => name).join('/'), storedForm(path, form)]
  }
  expect(find('1', 1)).toEqual(['1室', '1'])
  expect(find('123', 3, 1)).toEqual(['1室/2厅/3卫', '123'])
  expect(find('1,2,3', 3, 1, ',')).toEqual(['1室/2厅/3卫', '1,2,3'])
  expect(find('3', 3)).toEqual(['1室/2厅/3卫', '3'])
  // The outer "其他" is found. The path of its child would be "其他/其他".
  expect(find('其他', 2)).toEqual(['其他', '其他'])
  // No option has the value 7.
  expect(find('7', 3)).toBeUndefined()
})

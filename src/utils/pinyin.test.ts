import { expect, it } from 'vitest'
import { chineseToPinYin, getGroupByPinyin, initialOf } from './pinyin'

it('sorts a name under its first letter or its reading', () => {
  expect(chineseToPinYin('林姐 a1')).toBe('LinJieA1')
  const names = ['陈阿姨', '曾婉婷', 'amy', '3楼王叔叔', '12580', '', undefined]
  expect(names.map(initialOf).join('')).toBe('CZAL###')
})

it('uses only the first character', () => {
  const groups = getGroupByPinyin(['Zoe', '3楼王叔叔', 'zack', '陈阿姨'].map((name) => ({ name })))
  expect(groups?.map(({ name, value }) => [name, ...value.map((one) => one.name)])).toEqual([
    ['C', '陈阿姨'],
    ['Z', 'zack', 'Zoe'],
  ])
})

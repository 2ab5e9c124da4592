/*
 * Checks that each label opens its table, that unknown labels give an empty one, and that options
 * within one list can be told apart.
 */
import { expect, it } from 'vitest'
import type { DeepReadonly, FilterMenu, FilterOption, OptionGroup } from '../types'
import { dropDownTable, floorDictMenus } from './display'

const titles = (label: number) => dropDownTable(label).map(({ name }) => name)

it('has a table for each label', () => {
  expect(dropDownTable(3)).toEqual(dropDownTable(2))
  expect(titles(0)).toEqual(['区域', '价格', '户型', '筛选'])
  expect(titles(9)).toEqual(['区域', '交易', '产品', '更多'])
  expect([dropDownTable(-1), dropDownTable(10)]).toEqual([[], []])
})

it('has no list with the same value twice', () => {
  type Options = DeepReadonly<(FilterOption | OptionGroup)[]>
  // Groups have no value, so their names are compared. Each submenu is checked on its own: "不限"
  // may occur under several districts, but not twice under one.
  const check = (options: Options) => {
    const values = options.map((option) => ('value' in option ? option.value : option.name))
    expect(new Set(values).size, values.join()).toBe(values.length)
    for (const { submenu } of options) if (submenu) check(submenu)
  }
  const menus: DeepReadonly<FilterMenu[]> = [...Array(10).keys()].flatMap((label) => dropDownTable(label))
  for (const { submenu } of [...menus, ...floorDictMenus]) check(submenu)
})

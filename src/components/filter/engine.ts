/** The state of a filter bar, and how each tap changes it. The given menus are never changed, since several bars
 *  share them. */
import { isSame } from '@/tables/filters/changing'
import { groupResults, noChoice } from '@/tables/filters/query'
import type { DeepReadonly, FilterMenu, FilterOption, GroupResult, OptionGroup, Selection } from '@/tables/types'

/** `vlaue` holds the menus, and `indexs` the choice in each menu: see `Selection`. Except in sheets (`isSheet`), each
 *  chosen option in `vlaue` also has `isSubmenu: true`. In a cascade (`isCascade`), a region is chosen in several
 *  steps. Until the last step, `isSubmenu` marks the new region, and `indexs` still holds the old one. */
export interface FilterBar extends Selection {
  open: number | null
}

/** `report`: the page must now apply the choices to its list. */
export interface Step {
  bar: FilterBar
  report?: boolean
}

type Report = Selection['indexs'][number]
type Menu = DeepReadonly<FilterMenu>
type Options = readonly DeepReadonly<FilterOption>[]

export const isSheet = ({ type }: Menu) => type === 'radio' || type === 'filter'
const isCascade = ({ type }: Menu) => type === 'grade' || type === 'hierarchy-column'
const isList = (menu: Menu) => !isSheet(menu) && !isCascade(menu)
const optionsOf = (menu: Menu) => menu.submenu as Options

const mark = (options: Options, [position, ...rest]: readonly number[]): FilterOption[] =>
  options.map((option, index) => {
    const isSubmenu = index === position
    if (!isSubmenu && !option.isSubmenu) return option as FilterOption
    const submenu = option.submenu && mark(option.submenu, isSubmenu ? rest : [])
    return { ...(option as FilterOption), submenu, isSubmenu }
  })

function markedPath(options: Options): number[] {
  const position = options.findIndex(({ isSubmenu }) => isSubmenu)
  return position < 0 ? [] : [position, ...markedPath(options[position].submenu ?? [])]
}

const markedMenu = (menu: Menu, path: readonly number[]): FilterMenu =>
  isSheet(menu) ? (menu as FilterMenu) : ({ ...menu, submenu: mark(optionsOf(menu), path) } as FilterMenu)

const put = (bar: FilterBar, at: number, menu: FilterMenu, report: Report): FilterBar => ({
  ...bar,
  vlaue: bar.vlaue.with(at, menu),
  indexs: bar.indexs.with(at, report),
})

/** Returns the choices for a menu whose groups of options have changed. A group with the same name and options as
 *  before keeps its choice, even if its position is different now. */
function carried(old: FilterMenu | undefined, next: Menu, report: Report): Report {
  const results = groupResults(report)
  if (!old || !results.length) return [null]
  return next.submenu.map((group) => {
    const before = old.submenu.findIndex((other) => isSame(other as OptionGroup, group as OptionGroup))
    return results[before] ?? noChoice()
  })
}

/** Replaces the menus of the filter bar. An unchanged menu keeps its choice. In a new or changed list (`isList`), the
 *  option with the flag `isSubmenu` is chosen, if there is one. */
export function changeMenus(bar: FilterBar, menus: readonly Menu[]): FilterBar {
  const next: FilterBar = {
    open: bar.open !== null && bar.open < menus.length ? bar.open : null,
    vlaue: [],
    indexs: [],
  }
  menus.forEach((menu, index) => {
    const old = bar.vlaue[index]
    const isKept = old && isSame(menu as FilterMenu, old)
    const brought = isList(menu) ? markedPath(optionsOf(menu)).slice(0, 1) : []
    next.vlaue.push(isKept ? old : markedMenu(menu, brought))
    if (isKept) next.indexs.push(bar.indexs[index])
    else next.indexs.push(isSheet(menu) ? carried(old, menu, bar.indexs[index]) : [brought[0] ?? null])
  })
  return next
}

/** Closes the open menu. A half-chosen region goes back to the last complete one, which still filters the list. */
export function close(bar: FilterBar): FilterBar {
  const closed = { ...bar, open: null }
  const menu = bar.open === null ? undefined : bar.vlaue[bar.open]
  if (!menu || !isCascade(menu)) return closed
  const path = (bar.indexs[bar.open!][0] ?? []) as number[]
  if (String(path) === String(markedPath(optionsOf(menu)))) return closed
  return put(closed, bar.open!, markedMenu(menu, path), bar.indexs[bar.open!])
}

export const tapTitle = (bar: FilterBar, index: number): FilterBar => ({
  ...close(bar),
  open: bar.open === index ? null : index,
})

/** A tap on an option in column `level` of the open menu. */
export function tapOption(bar: FilterBar, level: number, position: number): Step {
  const index = bar.open!
  const menu = bar.vlaue[index]
  if (!isCascade(menu)) {
    return { bar: put({ ...bar, open: null }, index, markedMenu(menu, [position]), [position]), report: true }
  }
  const before = markedPath(optionsOf(menu))
  const path = [...before.slice(0, level), position]
  const marked = markedMenu(menu, path)
  const isComplete = !columns(marked)[level + 1]?.length
  if (before[level] === position) return { bar: isComplete ? close(bar) : bar }
  if (!isComplete) return { bar: put(bar, index, marked, bar.indexs[index]) }
  return { bar: put({ ...bar, open: null }, index, marked, [path]), report: true }
}

export const confirmSheet = (bar: FilterBar, index: number, results: GroupResult[]): Step => ({
  bar: { ...bar, open: null, indexs: bar.indexs.with(index, results) },
  report: true,
})

/** Closes the open menu, and clears the choices of all menus that are plain lists (`isList`). */
export function clear(bar: FilterBar): FilterBar {
  const closed = close(bar)
  return {
    open: null,
    vlaue: closed.vlaue.map((menu) => (isList(menu) ? markedMenu(menu, []) : menu)),
    indexs: closed.indexs.map((report, index) => (isList(closed.vlaue[index]) ? [null] : report)),
  }
}

export const replaceMenu = (bar: FilterBar, index: number, menu: Menu): FilterBar =>
  put({ ...bar, open: bar.open === index ? null : bar.open }, index, markedMenu(menu, []), [null])

export const startBar = (menus: readonly Menu[]): FilterBar =>
  clear(changeMenus({ open: null, vlaue: [], indexs: [] }, menus))

const isChoice = (report?: Report) => Boolean(report?.some((one) => one !== null))

/** Restores one choice that the user made before a reload: the first in `waiting` whose menu has options by now. Call
 *  this again after the page has updated, since a choice in one menu can make the page replace other menus. */
export function restoreChoice(bar: FilterBar, waiting: readonly Report[]) {
  const pathOf = (menu: Menu, report: Report) => (isCascade(menu) ? report[0] : report) as number[]
  const at = waiting.findIndex((report, index) => {
    const menu = bar.vlaue[index]
    return menu && isChoice(report) && (isSheet(menu) || optionsOf(menu)[pathOf(menu, report)[0]!])
  })
  if (at < 0) return undefined
  const [menu, report] = [bar.vlaue[at], waiting[at]]
  return { bar: put(bar, at, markedMenu(menu, pathOf(menu, report)), report), waiting: waiting.with(at, [null]) }
}

/** The lists that a menu shows side by side. In a cascade each further list belongs to the option chosen in the
 *  list before. */
export function columns(menu: Menu): Options[] {
  const lists = [optionsOf(menu)]
  if (!isCascade(menu)) return lists
  for (const position of markedPath(lists[0])) {
    const next = lists.at(-1)![position].submenu
    if (next?.length) lists.push(next)
  }
  return lists
}

/** Whether an option filters or sorts the list. An option such as "不限" or "默认排序" does neither. */
export const setsLimit = (name?: string | null) => Boolean(name && !/^(不限|全部.*|默认.*|综合(排序)?)$/.test(name))

/** The title of a menu in the filter bar. `limits`: the title is highlighted, since the user's choice filters or sorts
 *  the list. `chosen`: the choices in a sheet, for screen readers only. */
export function titleOf(bar: FilterBar, index: number): { text: string; limits: boolean; chosen?: string } {
  const menu = bar.vlaue[index]
  if (isSheet(menu)) {
    const names = groupResults(bar.indexs[index]).map(({ indexs: [chosen], min, max }, group) =>
      chosen === null ? min && `${min}至${max}` : (menu.submenu[group] as OptionGroup).submenu[chosen]?.name,
    )
    const chosen = names.filter((name) => setsLimit(name)).join('、')
    return { text: menu.name, limits: chosen !== '', chosen }
  }
  const path = markedPath(optionsOf(menu))
  const chosen = path.length ? columns(menu)[path.length - 1][path.at(-1)!].name : undefined
  const isUnderWay = bar.open === index && isCascade(menu)
  return { text: (!isUnderWay && chosen) || menu.name, limits: !isUnderWay && setsLimit(chosen) }
}

/** What is marked and typed in one group of an open sheet. */
export interface GroupDraft {
  chosen: number | null
  min: string
  max: string
}

const isEqual = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

/** What an open sheet (a menu with groups of options) shows for its confirmed `results`. */
export const draftSheet = (groups: readonly OptionGroup[], results: readonly GroupResult[]): GroupDraft[] =>
  groups.map(({ submenu }, index) => {
    const result = results[index]
    const chosen = result ? submenu.findIndex(({ value }) => isEqual(value, result.value)) : -1
    return { chosen: chosen < 0 ? null : chosen, min: result?.min ?? '', max: result?.max ?? '' }
  })

/** A range counts only with both ends. */
export function groupResult(group: OptionGroup, { chosen, min, max }: GroupDraft): GroupResult {
  const range = min && max ? ([min, max] as [string, string]) : null
  const value = chosen === null ? range : group.submenu[chosen].value
  return { min: range?.[0] ?? null, max: range?.[1] ?? null, indexs: [chosen], value }
}

export const chosenNames = ({ indexs, vlaue }: Selection): Record<string, string[]> =>
  Object.fromEntries(
    vlaue.map((menu, index) => {
      const path = isSheet(menu) ? [] : markedPath(optionsOf(menu))
      const tags = groupResults(indexs[index]).map(
        ({ indexs: [chosen] }, group) => (menu.submenu[group] as OptionGroup).submenu[chosen ?? -1]?.name ?? '',
      )
      const names = isSheet(menu) ? tags.filter(Boolean) : columns(menu).map((list, level) => list[path[level]]?.name)
      return [menu.name, names.filter(Boolean)]
    }),
  )

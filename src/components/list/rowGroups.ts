const SIZE = 3

interface GroupedRow<T> {
  row: T
  index: number
  key: string | number
}

export interface RowGroup<T> {
  key: number
  rows: GroupedRow<T>[]
}

const same = <T>(a: GroupedRow<T>[], b: GroupedRow<T>[] = []) =>
  a.length === b.length && a.every(({ row, index }, at) => row === b[at]!.row && index === b[at]!.index)

/** Divides a long list into groups of rows, so that only changed groups are rendered again. A row also counts as
 *  changed if its index is different. If rows are added at the front, set `numbered` to false: then all rows have the
 *  index 0. */
export function rowGroups<T>(keyOf: (row: T) => string | number, { numbered = true, size = SIZE } = {}) {
  let groupOf = new Map<unknown, number>()
  let before = new Map<number, RowGroup<T>>()
  let next = 0
  return (rows: T[]): RowGroup<T>[] => {
    const groups: RowGroup<T>[] = []
    const now: typeof groupOf = new Map()
    const used = new Set<number>()
    rows.forEach((row, index) => {
      const key = keyOf(row)
      const place = groupOf.get(key)
      let group = groups.at(-1)
      if (!group || (place === undefined ? group.rows.length >= size : place !== group.key)) {
        group = { key: place === undefined || used.has(place) ? next++ : place, rows: [] }
        groups.push(group)
        used.add(group.key)
      }
      group.rows.push({ row, index: numbered ? index : 0, key })
      now.set(key, group.key)
    })
    const kept = groups.map((group) => {
      const old = before.get(group.key)
      return old && same(group.rows, old.rows) ? old : group
    })
    groupOf = now
    before = new Map(kept.map((group) => [group.key, group]))
    return kept
  }
}

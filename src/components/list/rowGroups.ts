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

/**
 * Parts a long list into groups that the browser lays out or skips as one: watching each row costs more than it
 * saves. A row stays in its group whatever comes or goes around it, so that nothing is drawn anew, and a group in
 * which nothing changed stays the very same, so that nobody looks at it again. A list that grows at its front
 * does without the rows' numbers, which would all change.
 */
export function rowGroups<T>(keyOf: (row: T) => string | number, { numbered = true, size = SIZE } = {}) {
  let known = new Map<unknown, number>()
  let before = new Map<number, RowGroup<T>>()
  let next = 0
  return (rows: T[]): RowGroup<T>[] => {
    const groups: RowGroup<T>[] = []
    const now: typeof known = new Map()
    const used = new Set<number>()
    rows.forEach((row, index) => {
      const key = keyOf(row)
      const place = known.get(key)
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
    known = now
    before = new Map(kept.map((group) => [group.key, group]))
    return kept
  }
}

const SIZE = 8

export interface RowGroup<T> {
  key: number
  rows: { row: T; index: number }[]
}

/**
 * Parts a long list into groups that the browser lays out or skips as one: watching each row costs more than it
 * saves. A row stays in its group whatever comes or goes around it, so that nothing is drawn anew.
 */
export function rowGroups<T>(keyOf: (row: T) => unknown) {
  let known = new Map<unknown, number>()
  let next = 0
  return (rows: T[]): RowGroup<T>[] => {
    const groups: RowGroup<T>[] = []
    const now: typeof known = new Map()
    const used = new Set<number>()
    rows.forEach((row, index) => {
      const before = known.get(keyOf(row))
      let group = groups.at(-1)
      if (!group || (before === undefined ? group.rows.length >= SIZE : before !== group.key)) {
        group = { key: before === undefined || used.has(before) ? next++ : before, rows: [] }
        groups.push(group)
        used.add(group.key)
      }
      group.rows.push({ row, index })
      now.set(keyOf(row), group.key)
    })
    known = now
    return groups
  }
}

/** What users have marked, for example by a like, a visit or a block. */
import { sequence, stamp } from './seed'
import type { Someone } from './people'

export interface Mark {
  id: number
  by: number
  /** The id of the marked record. */
  on: number
  at: string
}

const nextId = sequence(900_001)

export class Marks {
  /** Latest first. */
  private rows: Mark[] = []
  private counts = new Map<number, number>()

  has = (by: Someone, on: number) => !!by && this.rows.some((row) => row.by === by.id && row.on === on)

  /** Sets or removes a mark. If the mark already exists, setting it makes it the latest, but keeps its id, so that the
   *  user can still delete it from a list that was loaded before. */
  set(by: { id: number }, on: number, wanted: boolean, at = stamp()): void {
    const existing = this.rows.find((row) => row.by === by.id && row.on === on)
    this.rows = this.rows.filter((row) => row !== existing)
    if (wanted) this.rows.unshift({ id: existing?.id ?? nextId(), by: by.id, on, at })
    this.counts.set(on, this.count(on) + Number(wanted) - Number(!!existing))
  }

  toggle(by: { id: number }, on: number): boolean {
    const wanted = !this.has(by, on)
    this.set(by, on, wanted)
    return wanted
  }

  count = (on: number) => this.counts.get(on) ?? 0
  of = (by: { id: number }) => this.rows.filter((row) => row.by === by.id)
  to = (on: number) => this.rows.filter((row) => row.on === on)

  drop(by: { id: number }, fits: (row: Mark) => boolean): void {
    const gone = new Set(this.of(by).filter(fits))
    this.rows = this.rows.filter((row) => !gone.has(row))
    for (const { on } of gone) this.counts.set(on, this.count(on) - 1)
  }
}

/** The lines of `FactRows` and `CardFacts`. Falsy entries are left out. */

export interface FactLink {
  /** The label of the link. If it is empty, no link shows, and a tap works only with `wide`. */
  text: string
  run(): unknown
  /** The whole line can be tapped. */
  wide?: boolean
}

export interface Fact {
  /** Includes the colon, if there is one. */
  label: string
  value: string
  /** For `CardFacts`: a last part that stays visible when the value is cut off. */
  end?: string
  link?: FactLink
}

type Nothing = false | '' | 0 | null | undefined
/** Facts in an array stand side by side in `FactRows`, if there is room, and below each other in `CardFacts`. */
export type FactLine = Fact | Nothing | readonly (Fact | Nothing)[]

export const isGiven = (value: unknown): boolean => value !== undefined && value !== null && value !== ''

/** A fact that is always shown, even without a value. */
export const fact = (label: string, value: unknown, link?: FactLink): Fact => ({
  label,
  value: String(value ?? ''),
  link,
})

/** Some values are typed by people, who may have added the unit, as in the year "2012年". */
const joined = (value: unknown, unit: string) => (String(value).endsWith(unit) ? String(value) : `${value}${unit}`)

export const withUnit = (value: unknown, unit = ''): string => (isGiven(value) ? joined(value, unit) : '')

export const factIfGiven = (label: string, value: unknown, unit = ''): Fact | undefined =>
  isGiven(value) ? fact(label, joined(value, unit)) : undefined

export const orDash = (value: unknown): string => (isGiven(value) ? String(value) : '-')

export const shownLines = (lines: readonly FactLine[]): Fact[][] =>
  lines.map((line) => [line].flat().filter((one): one is Fact => Boolean(one))).filter((line) => line.length)

export const factOrDash = (label: string, value: unknown, unit = ''): Fact => fact(label, joined(orDash(value), unit))

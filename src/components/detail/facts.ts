/** What `FactRows` shows. A page writes its facts as a list of lines; whatever is falsy in it is left out. */

export interface FactLink {
  /** Empty: the line answers to a tap without showing a link. */
  text: string
  run(): unknown
  /** The whole line answers to a tap. */
  wide?: boolean
}

export interface Fact {
  /** With its colon, where it has one. */
  label: string
  value: string
  /** Stays in sight when the value is cut; for `CardFacts`. */
  end?: string
  link?: FactLink
}

type Nothing = false | '' | 0 | null | undefined
/** Facts in a list share their line, each in one half. */
export type FactLine = Fact | Nothing | readonly (Fact | Nothing)[]

/** A 0 is a value. */
export const isGiven = (value: unknown): boolean => value !== undefined && value !== null && value !== ''

/** Shown always, empty without a value. */
export const fact = (label: string, value: unknown, link?: FactLink): Fact => ({
  label,
  value: String(value ?? ''),
  link,
})

/** Empty without a value. */
export const withUnit = (value: unknown, unit = ''): string => (isGiven(value) ? `${value}${unit}` : '')

/** Shown only with a value. */
export const factIfGiven = (label: string, value: unknown, unit = ''): Fact | undefined =>
  isGiven(value) ? fact(label, `${value}${unit}`) : undefined

export const orDash = (value: unknown): string => (isGiven(value) ? String(value) : '-')

export const shownLines = (lines: readonly FactLine[]): Fact[][] =>
  lines.map((line) => [line].flat().filter((one): one is Fact => Boolean(one))).filter((line) => line.length)

/** Shown always: a dash stands for a missing value, and the unit stays behind it. */
export const factOrDash = (label: string, value: unknown, unit = ''): Fact => fact(label, orDash(value) + unit)

/** Converts a choice among nested options into the value to store, and finds the choice again from that value. */
import type { Option } from './types'

export interface StoredAs {
  column: number
  selectValue: number
  sign: string
}

type Path = readonly Option[]

export function storedForm(path: Path, { column, selectValue, sign }: StoredAs): string {
  const values = path.map(({ value }) => String(value))
  return column > 1 && selectValue ? values.join(sign) : (values.at(-1) ?? '')
}

function search(options: Path, accepts: (path: Path) => boolean, above: Path = []): Path | undefined {
  for (const option of options) {
    const path = [...above, option]
    const found = accepts(path) ? path : option.children && search(option.children, accepts, path)
    if (found) return found
  }
  return undefined
}

/** Finds the option for each value, one level further down each time. Stops at the first value that has no option. */
function along(options: Path, [value, ...below]: string[]): Path {
  const option = options.find((one) => String(one.value) === value)
  return option ? [option, ...along(option.children ?? [], below)] : []
}

/** Like `findStored`, for values that are stored as a list. */
export const findListed = (stored: readonly unknown[], options: Path): Path => along(options, stored.map(String))

/** Finds the chosen option from its stored text. The result also contains the options above it, from the top level
 *  down. */
export function findStored(stored: string, options: Path, form: StoredAs): Path | undefined {
  if (form.column === 1) return along(options, [stored])
  if (form.selectValue && form.sign) return along(options, stored.split(form.sign))
  return search(options, (path) => storedForm(path, form) === stored)
}

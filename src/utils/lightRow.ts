import { cut } from './written'

/** In characters of JSON. Ordinary rows are smaller. */
const LARGEST = 20_000
const LONGEST_TEXT = 200
const LONGEST_ADDRESS = 500
const MOST_ENTRIES = 10

/** Separates the keys of pictures or files that share one text. */
const JOINT = '|-=-|'

/** An incomplete address would lead nowhere, so only whole ones stay. */
function shortText(text: string): string {
  const isAddress = /^https?:[!-~]+$/.test(text) || text.includes(JOINT)
  if (!isAddress) return cut(text, LONGEST_TEXT)
  return text.length > LONGEST_ADDRESS ? text.slice(0, Math.max(0, text.lastIndexOf(JOINT, LONGEST_ADDRESS))) : text
}

function shortened(value: unknown, name = ''): unknown {
  if (typeof value === 'string') return shortText(value)
  if (!value || typeof value !== 'object') return value
  if (!Array.isArray(value))
    return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, shortened(member, key)]))
  // A vote names the position of its option, so a poll keeps all options.
  return (name === 'option' ? value : value.slice(0, MOST_ENTRIES)).map((entry) => shortened(entry))
}

/** Shortens the texts and lists in the row of a list if the row is very large. Otherwise a few such records, written by a
 *  single user, could stop the phones of all users who open the list. */
export const lightRow = <T>(row: T): T => (JSON.stringify(row).length > LARGEST ? (shortened(row) as T) : row)

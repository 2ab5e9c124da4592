/*
 * Parses the division text into a tree while the module loads. Each line holds one division
 * followed by its units, and the indentation decides its parent.
 */
import text from './divisionText'

export interface Division {
  code: string
  name: string
  units: Division[]
}

const division = (entry: string): Division => ({ code: entry.slice(0, 6), name: entry.slice(6), units: [] })

export const divisions: Division[] = []
for (const line of text.split('\n')) {
  const [first, ...units] = line.trim().split(' ').map(division)
  // An indented line belongs to the latest unindented one, so the text can't start with an
  // indented line.
  const siblings = line.startsWith(' ') ? divisions[divisions.length - 1].units : divisions
  siblings.push({ ...first, units })
}

const kinds = [
  ['pdf', /pdf|PDF/],
  ['xls', /xls/],
  ['ppt', /ppt/],
  ['doc', /doc/],
] as const

export type FileKind = (typeof kinds)[number][0]

/** Every kind that the key speaks of, the likeliest first. */
export const fileKinds = (key: string): FileKind[] => kinds.filter(([, mark]) => mark.test(key)).map(([kind]) => kind)

/** The name that a person gave the file: uploads number equal names in brackets. */
export function fileName(key: string): string {
  const name = key.slice(key.lastIndexOf('/') + 1)
  const [from, to] = [name.lastIndexOf('('), name.lastIndexOf(')')]
  return from >= 0 && to > from ? name.slice(0, from) + name.slice(to + 1) : name
}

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
export const fileName = (key: string): string =>
  key.slice(key.lastIndexOf('/') + 1).replace(/\(\d+\)(?=\.[^.]*$|$)/, '')

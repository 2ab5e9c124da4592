const kinds = ['pdf', 'xls', 'ppt', 'doc'] as const

export type FileKind = (typeof kinds)[number]

export const fileKind = (key: string): FileKind | undefined =>
  kinds.find((kind) => new RegExp(`\\.${kind}[a-z]?$`, 'i').test(key))

/** The name of a stored file. It leaves out a number that a back end may have added, such as "(2)" in "plan(2).pdf". */
export const fileName = (key: string): string =>
  key.slice(key.lastIndexOf('/') + 1).replace(/\(\d+\)(?=\.[^.]*$|$)/, '')

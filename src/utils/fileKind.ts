const kinds = ['pdf', 'xls', 'ppt', 'doc'] as const

export type FileKind = (typeof kinds)[number]

export const fileKind = (key: string): FileKind | undefined =>
  kinds.find((kind) => new RegExp(`\\.${kind}[a-z]?$`, 'i').test(key))

/** The name of a stored file, without the number in brackets that a back end may have put before its ending. */
export const fileName = (key: string): string =>
  key.slice(key.lastIndexOf('/') + 1).replace(/\(\d+\)(?=\.[^.]*$|$)/, '')

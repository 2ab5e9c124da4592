const kinds = ['pdf', 'xls', 'ppt', 'doc'] as const

export type FileKind = (typeof kinds)[number]

export const fileKind = (key: string): FileKind | undefined =>
  kinds.find((kind) => new RegExp(`\\.${kind}[a-z]?$`, 'i').test(key))

/** The name that the user gave the file. Uploads add a number in brackets to equal names. */
export const fileName = (key: string): string =>
  key.slice(key.lastIndexOf('/') + 1).replace(/\(\d+\)(?=\.[^.]*$|$)/, '')

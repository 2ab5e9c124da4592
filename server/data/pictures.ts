import type { StoredFile } from '../files'

/** The sample content's pictures, drawn from their key. */
export const picture = (_key: string): StoredFile | undefined => undefined

/** Ids come as numbers or as texts. An undefined one matches nothing. */
export const sameId = (a: unknown, b: unknown): boolean => a !== undefined && String(a) === String(b)

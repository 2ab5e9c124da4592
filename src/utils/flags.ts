/** Whether a flag is set. Flags arrive as true, 1 or the text of either; the texts "0" and "false" would be truthy. */
export const isOn = (flag: unknown): boolean => flag === true || flag === 1 || flag === '1' || flag === 'true'

/** A count, which may arrive as a number, as a text or not at all. */
export const toNum = (value: unknown): number => Number(value) || 0

/** Flags come as true, 1 or their text forms; "0" and "false" would count as set by themselves. */
export const isOn = (flag: unknown): boolean => flag === true || flag === 1 || flag === '1' || flag === 'true'

/** Counts come as number or text, or not at all. */
export const toNum = (value: unknown): number => Number(value) || 0

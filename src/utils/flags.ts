/** Flags arrive as true, 1 or the text of either. The texts "0" and "false" would be truthy. */
export const isOn = (flag: unknown): boolean => flag === true || flag === 1 || flag === '1' || flag === 'true'

export const toNum = (value: unknown): number => Number(value) || 0

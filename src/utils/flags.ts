/** Whether a flag is on. Flags arrive as booleans, numbers or texts, and even the texts "0" and "false" are truthy. */
export const isOn = (flag: unknown): boolean => flag === true || flag === 1 || flag === '1' || flag === 'true'

export const toNum = (value: unknown): number => Number(value) || 0

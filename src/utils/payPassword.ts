/** Whether each digit differs from the one before by 1, with 9 next to 0: such a password is too easy to guess. */
export const isSequence = (digits: string): boolean =>
  [...digits].every((digit, at) => !at || [1, 9].includes(Math.abs(Number(digit) - Number(digits[at - 1]))))

export const maskButLast = (name: string): string => name.replace(/.(?=.)/gu, '*')

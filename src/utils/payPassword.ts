/** Whether each digit is a neighbour of the one before, as in 234567, 109876 or 121212. Such a password is too easy to
 *  guess. */
export const isSequence = (digits: string): boolean =>
  [...digits].every((digit, at) => !at || [1, 9].includes(Math.abs(Number(digit) - Number(digits[at - 1]))))

export const maskButLast = (name: string): string => name.replace(/.(?=.)/gu, '*')

/** Runs up and down, also across 9 and 0, and runs that turn back: too easy to guess. */
export const isSequence = (digits: string): boolean =>
  [...digits].every((digit, at) => !at || [1, 9].includes(Math.abs(Number(digit) - Number(digits[at - 1]))))

/** Only a name's last character is shown. */
export const maskButLast = (name: string): string => name.replace(/.(?=.)/gu, '*')

/** The 18-character citizen identity number. */

/** Adds the check character to the first 17 digits. */
export function withCheckCharacter(digits: string): string {
  const sum = [...digits].reduce((before, digit) => ((before + Number(digit)) * 2) % 11, 0)
  return digits + '10X98765432'[sum]
}

export function isIdentityNumber(text: string): boolean {
  const [, year, month, day] = /^[1-9]\d{5}((?:18|19|20)\d\d)(\d\d)(\d\d)\d{3}[\dX]$/i.exec(text) ?? []
  const born = new Date(Number(year), Number(month) - 1, Number(day))
  const isDay = born.getMonth() === Number(month) - 1 && born.getTime() <= Date.now()
  return isDay && withCheckCharacter(text.slice(0, 17)) === text.toUpperCase()
}

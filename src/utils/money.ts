/** Sums are made in whole fen; a coin, like a yuan, is worth 100 of them. */
export const fenOf = (amount: number) => Math.round(amount * 100)
export const coinsOf = (fen: number) => fen / 100

/** Digits with two decimals at most. */
export const isMoney = (text: string): boolean => /^\d+(\.\d{1,2})?$/.test(text)

export const sumOf = (amounts: readonly unknown[]): number =>
  coinsOf(amounts.reduce<number>((sum, amount) => sum + fenOf(Number(amount) || 0), 0))

/** Amounts are added up in whole fen, to avoid rounding errors. A coin has 100 fen, like a yuan. */
export const fenOf = (amount: number) => Math.round(amount * 100)
export const coinsOf = (fen: number) => fen / 100

export const isMoney = (text: string): boolean => /^\d+(\.\d{1,2})?$/.test(text)

export const sumOf = (amounts: readonly unknown[]): number =>
  coinsOf(amounts.reduce<number>((sum, amount) => sum + fenOf(Number(amount) || 0), 0))

/** An amount with two decimals, and commas between the thousands: 1,234,567.89. */
export const amountText = (amount: unknown): string =>
  (Number(amount) || 0).toFixed(2).replace(/(\d)(?=(\d{3})+\.)/g, '$1,')

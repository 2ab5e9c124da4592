/** A count that fits a small tile: "999", "1k+", "2w+". Empty for 0. */
export function shortCount(count = 0): string {
  if (count >= 10_000) return `${Math.floor(count / 10_000)}w+`
  if (count >= 1000) return `${Math.floor(count / 1000)}k+`
  return count ? String(count) : ''
}

/** The ticks after a tap, in the order of ticking. The exclusive one is only ever ticked alone. */
export function toggled<T>(ticked: readonly T[], tapped: T, exclusive?: T): T[] {
  if (ticked.includes(tapped)) return ticked.filter((one) => one !== tapped)
  return tapped === exclusive ? [tapped] : [...ticked.filter((one) => one !== exclusive), tapped]
}

/** The `exclusive` option can't be combined with others. */
export function toggled<T>(ticked: readonly T[], tapped: T, exclusive?: T): T[] {
  if (ticked.includes(tapped)) return ticked.filter((one) => one !== tapped)
  return tapped === exclusive ? [tapped] : [...ticked.filter((one) => one !== exclusive), tapped]
}

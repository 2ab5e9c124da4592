/** From 0 to 100: how many characters of the name occur in the query, in percent of the longer text. */
export function getSimilarity(name: string, query: string): number {
  const length = Math.max(name.length, query.length)
  return length && (name.split('').filter((unit) => query.includes(unit)).length / length) * 100
}

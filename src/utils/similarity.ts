/** How similar the texts are, in percent: the number of the name's characters that occur in the query, divided by the
 *  length of the longer text. */
export function getSimilarity(name: string, query: string): number {
  const length = Math.max(name.length, query.length)
  return length && (name.split('').filter((unit) => query.includes(unit)).length / length) * 100
}

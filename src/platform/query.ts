export type Query = Record<string, unknown>

export function decoded(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text // not encoded, such as a title with a "%"
  }
}

/** "#" doesn't end the query: local file paths contain it. */
export function splitAddress(address: string): { path: string; rawQuery: string } {
  const mark = address.indexOf('?')
  return mark < 0
    ? { path: address, rawQuery: '' }
    : { path: address.slice(0, mark), rawQuery: address.slice(mark + 1) }
}

export function readQuery(rawQuery: string): Query {
  const query: Query = {}
  for (const pair of rawQuery.split('&')) {
    if (!pair) continue
    const mark = pair.indexOf('=')
    const [key, value] = mark < 0 ? [pair, ''] : [pair.slice(0, mark), pair.slice(mark + 1)]
    query[decoded(key)] = decoded(value)
  }
  return query
}

/** Records and lists are left out, since an address can't carry them. */
export const writeQuery = (query: Query): string =>
  Object.entries(query)
    .filter(([, value]) => ['string', 'number', 'boolean'].includes(typeof value))
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value).toWellFormed())}`)
    .join('&')

/** A deep copy of what JSON can hold, without Vue's proxies. */
export const copyQuery = (query: Query = {}): Query => JSON.parse(JSON.stringify(query)) as Query

export type Query = Record<string, unknown>

const decode = (text: string) => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text // a title joined in unencoded, with a "%" of its own
  }
}

/** "#" is no mark here: local file paths contain it. */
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
    query[decode(key)] = decode(value)
  }
  return query
}

/** The members that an address can carry; records and lists stay behind. */
export const writeQuery = (query: Query): string =>
  Object.entries(query)
    .filter(([, value]) => ['string', 'number', 'boolean'].includes(typeof value))
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value).toWellFormed())}`)
    .join('&')

/** A deep copy without undefined members, whatever reactive wrapping the caller's object has. */
export const copyQuery = (query: Query = {}): Query => JSON.parse(JSON.stringify(query)) as Query

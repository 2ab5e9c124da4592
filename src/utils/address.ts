import type { PageInstance } from '@/platform/pages'

/** Reads an address from a page's query. If the query begins with an address that isn't percent-encoded, all the rest
 *  of the query belongs to this address. */
export function addressIn({ query, rawQuery }: Pick<PageInstance, 'query' | 'rawQuery'>, name: string): string {
  const start = `${name}=`
  const rest = rawQuery.startsWith(start) ? rawQuery.slice(start.length) : ''
  return /^https?:\/\//.test(rest) || rest.startsWith('/') ? rest : String(query[name] ?? '')
}

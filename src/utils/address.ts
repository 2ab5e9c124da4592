import type { PageInstance } from '@/platform/pages'

/** Reads the address in a page's query. Some links carry it without percent-encoding: then the rest of the query
 *  belongs to the address. */
export function addressIn({ query, rawQuery }: Pick<PageInstance, 'query' | 'rawQuery'>, name: string): string {
  const start = `${name}=`
  const rest = rawQuery.startsWith(start) ? rawQuery.slice(start.length) : ''
  return /^https?:\/\//.test(rest) || rest.startsWith('/') ? rest : String(query[name] ?? '')
}

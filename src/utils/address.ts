import type { PageInstance } from '@/platform/pages'

/** Reads the address in a page's query. If it comes first and isn't percent-encoded, the rest of the query belongs
 *  to it. */
export function addressIn({ query, rawQuery }: Pick<PageInstance, 'query' | 'rawQuery'>, name: string): string {
  const start = `${name}=`
  const rest = rawQuery.startsWith(start) ? rawQuery.slice(start.length) : ''
  return /^https?:\/\//.test(rest) || rest.startsWith('/') ? rest : String(query[name] ?? '')
}

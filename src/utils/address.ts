import type { PageInstance } from '@/platform/pages'

/** Reads a web address from the parameter `name` of a page's query. If this parameter comes first and isn't
 *  percent-encoded, the whole rest of the query belongs to the address, which may have a query of its own. */
export function addressIn({ query, rawQuery }: Pick<PageInstance, 'query' | 'rawQuery'>, name: string): string {
  const start = `${name}=`
  const rest = rawQuery.startsWith(start) ? rawQuery.slice(start.length) : ''
  return /^https?:\/\//.test(rest) || rest.startsWith('/') ? rest : String(query[name] ?? '')
}

import type { PageInstance } from '@/platform/pages'

/** An address that a page was given: percent-encoded by some callers, plain by others, then with its own "&". */
export function addressIn({ query, rawQuery }: Pick<PageInstance, 'query' | 'rawQuery'>, name: string): string {
  const start = `${name}=`
  const rest = rawQuery.startsWith(start) ? rawQuery.slice(start.length) : ''
  return /^https?:\/\//.test(rest) || rest.startsWith('/') ? rest : String(query[name] ?? '')
}

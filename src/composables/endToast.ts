import { onReachBottom } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'
import type { PagedList } from './pagedList'

/** Lists load ahead, so the end is announced when the reader arrives there, not when the last page does. */
export function useEndToast({ status, rows }: Pick<PagedList<unknown>, 'status' | 'rows'>, text: string): void {
  onReachBottom(() => {
    if (status.value === 'nomore' && rows.value.length) ShowToast(text)
  })
}

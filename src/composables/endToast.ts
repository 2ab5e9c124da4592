import { onReachBottom } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'
import type { PagedList } from './pagedList'

/** Lists load ahead, so the toast waits until the user has scrolled to the end. */
export function useEndToast({ status, rows }: Pick<PagedList<unknown>, 'status' | 'rows'>, text: string): void {
  onReachBottom(() => {
    if (status.value === 'nomore' && rows.value.length) ShowToast(text)
  })
}

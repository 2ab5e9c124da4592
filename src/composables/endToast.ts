import { onReachBottom } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'
import type { PagedList } from './pagedList'

export function useEndToast({ status, rows }: Pick<PagedList<unknown>, 'status' | 'rows'>, text: string): void {
  onReachBottom(() => {
    if (status.value === 'nomore' && rows.value.length) ShowToast(text)
  })
}

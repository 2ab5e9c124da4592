import { back, currentPage, onShow, usePage } from '@/platform/pages'

/** Returns the call that closes the calling page: once, and never a page that lies on it by then. */
export function useCloseSelf(): () => void {
  const page = usePage()
  let state: 'open' | 'due' | 'closed' = 'open'
  function close() {
    if (state === 'closed') return
    state = currentPage() === page ? 'closed' : 'due'
    if (state === 'closed') void back()
  }
  onShow(() => state === 'due' && close())
  return close
}

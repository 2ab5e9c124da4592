import { onScopeDispose } from 'vue'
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

/** For a page that goes on by itself: never after it has closed, and never while another page lies over it. */
export function useLeave(): (navigate: () => unknown, delay?: number) => void {
  const page = usePage()
  let timer: ReturnType<typeof setTimeout> | undefined
  let due: (() => unknown) | undefined
  onShow(() => {
    void due?.()
    due = undefined
  })
  onScopeDispose(() => clearTimeout(timer))
  return (navigate, delay = 0) => {
    clearTimeout(timer)
    timer = setTimeout(() => (currentPage() === page ? navigate() : (due = navigate)), delay)
  }
}

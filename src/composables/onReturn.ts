import { onScopeDispose } from 'vue'
import { currentPage, onHide, onShow, usePage } from '@/platform/pages'

/** Runs whenever the reader comes back to the page. */
export function onReturn(run: () => unknown): void {
  let left = false
  onHide(() => (left = true))
  onShow(() => left && void run())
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

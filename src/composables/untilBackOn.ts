import { watch } from 'vue'
import { openPages, type PageInstance } from '@/platform/pages'
import { pause } from '@/utils/pause'

/** Resolves once the user is back on the page, or has closed it. */
export async function untilBackOn(page: PageInstance): Promise<void> {
  const settled = () => page.inUse() || !openPages().includes(page)
  while (!settled()) {
    await new Promise((resolve) => watch(settled, resolve, { once: true }))
    // While the page above is being replaced, nothing covers this page for a moment. That isn't a return yet, so the
    // loop checks again after a pause.
    await pause()
  }
}

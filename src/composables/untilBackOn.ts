import { watch } from 'vue'
import { openPages, type PageInstance } from '@/platform/pages'
import { pause } from '@/utils/pause'

/** Resolves once the user is back on the page, or has closed it. A request may end while another page lies above, such
 *  as one opened from a banner. What follows the request then waits for this. */
export async function untilBackOn(page: PageInstance): Promise<void> {
  const settled = () => page.inUse() || !openPages().includes(page)
  while (!settled()) {
    await new Promise((resolve) => watch(settled, resolve, { once: true }))
    // While the page above is being replaced, nothing covers this page for a moment. That isn't a return yet.
    await pause()
  }
}

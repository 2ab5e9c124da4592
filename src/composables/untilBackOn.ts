import { watch } from 'vue'
import { openPages, type PageInstance } from '@/platform/pages'
import { pause } from '@/utils/pause'

/** Resolves once the user is back on the page, or has closed it. */
export async function untilBackOn(page: PageInstance): Promise<void> {
  const settled = () => page.inUse() || !openPages().includes(page)
  while (!settled()) {
    await new Promise((resolve) => watch(settled, resolve, { once: true }))
    // When another page replaces the page above, this page is on top for a moment, although the user isn't back. So the
    // loop checks again after a pause.
    await pause()
  }
}

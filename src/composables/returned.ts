import { watch } from 'vue'
import { openPages, type PageInstance } from '@/platform/pages'
import { pause } from '@/utils/pause'

/** What a page has sent may come through while its user looks at another one above it, such as a banner's. He hears of it
 *  when he is back: this waits until then, or until he has closed the page. */
export async function returned(page: PageInstance): Promise<void> {
  const settled = () => page.inUse() || !openPages().includes(page)
  while (!settled()) {
    await new Promise((resolve) => watch(settled, resolve, { once: true }))
    // The page above may only be giving its place to another one.
    await pause()
  }
}

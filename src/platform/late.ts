/** Components whose code comes later than the page that shows them. */
import { defineAsyncComponent, type AsyncComponentLoader, type Component } from 'vue'
import { toast } from './dialogs'

/** Fetched when it is first shown, and without a connection again until it arrives. */
export const late = <T extends Component>(loader: AsyncComponentLoader<T>): T =>
  defineAsyncComponent({
    loader,
    onError(_error, retry, _fail, attempts) {
      if (attempts === 1) void toast({ title: '网络连接失败，请稍后再试', icon: 'none' })
      setTimeout(retry, 1000 * Math.min(attempts, 5))
    },
  })

/** Fetched soon after the start: what may be needed at any time must not wait for a lost connection. */
export function soon<T extends Component>(loader: AsyncComponentLoader<T>): T {
  // Asking the browser again for code that it has would cost the tap a frame.
  let fetched: ReturnType<typeof loader> | undefined
  setTimeout(() => (fetched = loader()).catch(() => (fetched = undefined)), 3000)
  return late(() => fetched ?? loader())
}

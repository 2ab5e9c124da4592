/** Code that comes later than the start. Whatever a tap waits for is fetched here, so that its user learns why it is
 *  missing. */
import { defineAsyncComponent, type AsyncComponentLoader, type Component } from 'vue'
import { toast } from './dialogs'
import { cancelled, isCancel, NO_CONNECTION, NoAnswer } from './failure'

const entry = (html: string) => /<script type="module"[^>]* src="([^"]+)"/.exec(html)?.[1]

/** Whether the server has a newer build than the one that runs: the files of the older one may be gone. */
export async function isOutdated(): Promise<boolean> {
  const served = entry(await (await fetch(location.pathname, { cache: 'no-store' })).text())
  return served !== undefined && !document.querySelector(`script[src="${CSS.escape(served)}"]`)
}

/** Fails with the connection, or with a cancel once the user has read that the app must be loaded anew. */
export async function fetchCode<M>(load: () => Promise<M>): Promise<M> {
  try {
    return await load()
  } catch {
    if (!(await isOutdated().catch(() => false))) throw new NoAnswer('code', 'network')
    // It stands in the first page itself: code for a dialog may be gone, too.
    const dialog = document.querySelector<HTMLDialogElement>('#outdated')!
    if (!dialog.open) dialog.showModal()
    throw cancelled('code')
  }
}

/** Fetched when it is first shown, and without a connection again until it arrives. */
export const late = <T extends Component>(loader: AsyncComponentLoader<T>): T =>
  defineAsyncComponent({
    loader: () => fetchCode(loader),
    onError(failure, retry, fail, attempts) {
      if (isCancel(failure)) return fail()
      if (attempts === 1) void toast({ title: NO_CONNECTION, icon: 'none' })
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

/** Loads code after the app's start. */
import { defineAsyncComponent, type AsyncComponentLoader, type Component } from 'vue'
import { toast } from './dialogs'
import { cancelled, isCancel, NO_CONNECTION, NoAnswer } from './failure'

const entry = (html: string) => /<script type="module"[^>]* src="([^"]+)"/.exec(html)?.[1]

/** Whether the server has replaced the running build, whose files may then be gone. */
export async function isOutdated(): Promise<boolean> {
  const served = entry(await (await fetch(location.pathname, { cache: 'no-store' })).text())
  return served !== undefined && !document.querySelector(`script[src="${CSS.escape(served)}"]`)
}

/** If loading fails and the server has replaced the running build, this asks the user to reload the app. */
export async function fetchCode<M>(load: () => Promise<M>): Promise<M> {
  try {
    return await load()
  } catch {
    if (!(await isOutdated().catch(() => false))) throw new NoAnswer('code', 'network')
    // This dialog is part of `index.html`: the code of any other dialog may be gone, too.
    const dialog = document.querySelector<HTMLDialogElement>('#outdated')!
    if (!dialog.open) dialog.showModal()
    await new Promise((closed) => dialog.addEventListener('close', closed, { once: true }))
    throw cancelled('code')
  }
}

/** A component whose code is fetched when it is first shown. Without a connection the user is told once, and the
 *  fetch is repeated. */
export const late = <T extends Component>(loader: AsyncComponentLoader<T>): T =>
  defineAsyncComponent({
    loader: () => fetchCode(loader),
    onError(failure, retry, fail, attempts) {
      if (isCancel(failure)) return fail()
      if (attempts === 1) void toast({ title: NO_CONNECTION, icon: 'none' })
      setTimeout(retry, 1000 * Math.min(attempts, 5))
    },
  })

/** A component whose code is fetched in advance, so that a tab or dialog can open without a connection. */
export function preloaded<T extends Component>(loader: AsyncComponentLoader<T>): T {
  // The loaded code is kept, since importing it again takes a moment.
  let fetched: ReturnType<typeof loader> | undefined
  setTimeout(() => (fetched = loader()).catch(() => (fetched = undefined)), 3000)
  return late(() => fetched ?? loader())
}

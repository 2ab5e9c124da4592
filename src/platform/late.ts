/** Loads code after the app's start. */
import { defineAsyncComponent, type AsyncComponentLoader, type Component } from 'vue'
import { toast } from './dialogs'
import { cancelled, isCancel, NO_CONNECTION, NoAnswer } from './failure'

const entry = (html: string) => /<script type="module"[^>]* src="([^"]+)"/.exec(html)?.[1]

/** Whether the server has replaced the running build, whose files may then be gone. */
export async function isOutdated(): Promise<boolean> {
  // The opening of a page can wait for this answer, and all later pages then wait behind it.
  const page = await fetch(location.pathname, { cache: 'no-store', signal: AbortSignal.timeout(10_000) })
  const served = entry(await page.text())
  return served !== undefined && !document.querySelector(`script[src="${CSS.escape(served)}"]`)
}

/** Repeats the loading of code that the app can't do without until it succeeds, since the phone may be offline. */
export const insist = <M>(load: () => Promise<M>): Promise<M> =>
  load().catch(async () => {
    await new Promise((wait) => setTimeout(wait, 2000))
    return insist(load)
  })

/** If loading fails and only a reload of the app can help, this asks the user for it. */
export async function fetchCode<M>(load: () => Promise<M>): Promise<M> {
  try {
    return await load()
  } catch (failure) {
    // Every error but `NoAnswer` comes from the import itself, which the browser may not repeat.
    const needsReload = await isOutdated().then(
      (outdated) => outdated || !(failure instanceof NoAnswer),
      () => false,
    )
    if (!needsReload) throw new NoAnswer('code', 'network')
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

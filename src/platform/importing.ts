/** Loads modules. The build puts `importModule` in the place of each `import()`. */
import { NoAnswer } from './failure'
import { PATIENCE } from './network'

const fetched: Record<string, Promise<unknown> | undefined> = {}

async function fetchFile(address: string): Promise<void> {
  // Files that `index.html` names have been loaded already.
  if (document.querySelector(`[src="${address}"], [href="${address}"]`)) return
  const isStyle = address.endsWith('.css')
  const link = document.createElement('link')
  const arrival = () =>
    new Promise((loaded, failed) => {
      link.onload = loaded
      link.onerror = failed
      setTimeout(failed, PATIENCE)
    })
  Object.assign(link, { rel: 'preload', as: isStyle ? 'style' : 'script', crossOrigin: '', href: address })
  document.head.append(link)
  try {
    await arrival()
    // Removing a preload cancels its request, so that another one can follow. That of a style sheet would go on.
    if (isStyle) {
      link.rel = 'stylesheet'
      await arrival()
    }
  } catch (failure) {
    // After `PATIENCE` there is no event, and nothing to forget.
    if (failure) forgetPreload(link)
    link.remove()
    throw failure
  }
}

/** Lets the browser ask again for a file whose preload has failed. */
function forgetPreload(link: HTMLLinkElement) {
  // Chromium keeps the failure for the next element or import that uses the file. So this uses it: as a style sheet, or in
  // a script element that never runs, since it moves to another document at once.
  if (link.as === 'style') link.rel = 'stylesheet'
  else {
    const script = Object.assign(document.createElement('script'), { crossOrigin: '', src: link.href })
    document.head.append(script)
    new Document().adoptNode(script)
  }
  // Safari keeps the failure until the file is requested in another way.
  fetch(link.href).catch(() => {})
}

/** Imports a module once the browser has all `files` that it needs. Most browsers remember a failed import until the app
 *  is reloaded, but a failed preload can be repeated. */
export async function importModule<M>(load: () => Promise<M>, files: string[] = []): Promise<M> {
  const fetching = files.map(
    (file) =>
      (fetched[file] ??= fetchFile(`/${file}`).catch(() => {
        fetched[file] = undefined
        throw new NoAnswer(file, 'network')
      })),
  )
  await Promise.all(fetching)
  return load()
}

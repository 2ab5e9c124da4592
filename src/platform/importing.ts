/** Loads modules. The build puts `importModule` in the place of each `import()`. */
import { NoAnswer } from './failure'

const fetched: Record<string, Promise<unknown> | undefined> = {}

async function fetchFile(address: string): Promise<unknown> {
  // Files that `index.html` names have been loaded already.
  if (document.querySelector(`[src="${address}"], [href="${address}"]`)) return undefined
  const link = document.createElement('link')
  const kind = address.endsWith('.css') ? { rel: 'stylesheet' } : { rel: 'preload', as: 'script' }
  document.head.append(Object.assign(link, kind, { crossOrigin: '', href: address }))
  return new Promise((loaded, failed) => {
    link.onload = loaded
    link.onerror = failed
  }).catch((failure) => {
    link.remove()
    if (link.as) forgetPreload(address)
    throw failure
  })
}

/** Lets the browser ask again for a script whose preload has failed. */
function forgetPreload(src: string) {
  // Chromium keeps the failure for the next script element or import with this address. So this adds such an element.
  // Since it moves to another document at once, its script never runs.
  const script = Object.assign(document.createElement('script'), { crossOrigin: '', src })
  document.head.append(script)
  new Document().adoptNode(script)
  // Safari keeps the failure until the file is requested in another way.
  fetch(src).catch(() => {})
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

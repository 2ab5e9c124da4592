import { PlatformError } from './failure'

/** Returns the full address for a web address or a path on this site. Undefined for schemes other than http and https:
 *  a `javascript:` address, for example, would run a script. */
export function webAddress(text: string): string | undefined {
  try {
    const url = new URL(text, location.origin)
    return /^https?:$/.test(url.protocol) ? url.href : undefined
  } catch {
    return undefined
  }
}

export async function openExternal(text: string): Promise<void> {
  const url = webAddress(text)
  if (!url) throw new PlatformError('openURL:fail the address is not a web address', 1)
  window.open(url, '_blank', 'noopener,noreferrer')
}

/** Opens an address with another app's own scheme. Fails if no other app opens soon. */
export function openApp(address: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const settle = () => {
      clearTimeout(waiting)
      document.removeEventListener('visibilitychange', settle)
      // The only sign of success is that the other app covers this one.
      if (document.hidden) resolve()
      else reject(new PlatformError('openURL:fail no app takes the address', 1))
    }
    const waiting = setTimeout(settle, 1500)
    document.addEventListener('visibilitychange', settle)
    location.href = address
  })
}

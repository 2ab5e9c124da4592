import { PlatformError } from './failure'

/** Only web addresses are shown or opened; everything else could run a script. */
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

import { toast } from './dialogs'
import { PlatformError } from './failure'
import { storage } from './storage'

/** The storage key of the last text copied in the app, for browsers that don't let the app read the clipboard. */
const OWN = 'clipboard'

function writeBySelection(text: string): void {
  const field = document.createElement('textarea')
  field.value = text
  field.style.cssText = 'position:fixed;opacity:0'
  document.body.append(field)
  field.select()
  const done = document.execCommand('copy')
  field.remove()
  if (!done) throw new PlatformError('setClipboardData:fail', 1)
}

export const clipboard = {
  async read(): Promise<string> {
    const permission = await navigator.permissions
      ?.query({ name: 'clipboard-read' as PermissionName })
      .catch(() => undefined)
    if (permission?.state === 'granted' && document.hasFocus()) return navigator.clipboard.readText()
    return storage.get<string>(OWN)
  },
  async write(text: string, { notice = true } = {}): Promise<void> {
    storage.set(OWN, text || undefined)
    // If the browser refuses `writeText`, copying a selection may still work.
    await (navigator.clipboard?.writeText(text) ?? Promise.reject()).catch(() => text && writeBySelection(text))
    if (notice) await toast({ title: '内容已复制', icon: 'none' })
  },
}

import { toast } from './dialogs'
import { PlatformError } from './failure'
import { storage } from './storage'

/** The storage key of the last text copied in the app. It stands in for the clipboard unless the app may read that. */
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
    // Browsers write to the clipboard only within a tap. After an awaited request, copying a selection still works.
    await (navigator.clipboard?.writeText(text) ?? Promise.reject()).catch(() => text && writeBySelection(text))
    if (notice) await toast({ title: '内容已复制', icon: 'none' })
  },
}

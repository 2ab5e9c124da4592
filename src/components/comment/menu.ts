/** The menu after a long press on a comment. */
import { clipboard } from '@/platform/clipboard'
import { actionSheet, ShowToast } from '@/platform/dialogs'
import { currentPage } from '@/platform/pages'

export async function commentMenu(title: string, entries: Record<string, () => unknown>): Promise<void> {
  const items = Object.keys(entries)
  const chosen = await actionSheet({ items, title, lasting: true }).catch(() => undefined)
  if (chosen) entries[items[chosen.index]!]!()
}

export function copyComment(text: string): Promise<void> {
  const { say } = currentPage()!
  return clipboard.write(text, { notice: false }).then(
    () => say('复制成功', 'success'),
    () => ShowToast('复制失败'),
  )
}

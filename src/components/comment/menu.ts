/** What a long press on a comment offers. */
import { actionSheet, toast } from '@/platform/dialogs'
import { clipboard } from '@/platform/clipboard'

/** Entries by their label, in the order shown; the title says whose comment it is. */
export async function commentMenu(title: string, entries: Record<string, () => unknown>): Promise<void> {
  const items = Object.keys(entries)
  const chosen = await actionSheet({ items, title, lasting: true }).catch(() => undefined)
  if (chosen) entries[items[chosen.index]!]!()
}

export const copyComment = (text: string): Promise<void> =>
  clipboard.write(text, { notice: false }).then(
    () => toast({ title: '复制成功' }),
    () => toast({ title: '复制失败', icon: 'none' }),
  )

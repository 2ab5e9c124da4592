import { modal } from '@/platform/dialogs'

/** Asked before an author is blocked, wherever the reader does it. */
export async function confirmBlockAuthor(): Promise<boolean> {
  const { confirm } = await modal({
    title: '确认拉黑该作者？',
    content: '拉黑后，将不再看到该作者的内容，也不会收到该作者的任何消息。',
  })
  return confirm
}

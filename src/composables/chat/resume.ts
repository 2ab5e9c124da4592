import { unsentOnCloud } from '@/store/unsent'
import { resumeFiles } from './sentFiles'

/** Sends what an earlier visit has left in both kinds of chats. Texts of the chat connection wait in its own outbox. */
export function resumeChats(): void {
  resumeFiles()
  const isWaiting = unsentOnCloud.all().some(({ status }) => status === 'sending')
  // Its client takes them up by itself, whoever connects it.
  if (isWaiting) import('./cloud').then(({ im }) => im.connect()).catch(() => {})
}

import { bus } from '@/platform/bus'
import { storedSession } from '@/store/session'
import { unsentOnCloud } from '@/store/unsent'
import { resumeFiles } from './sentFiles'

function resume(): void {
  if (!storedSession()) return
  resumeFiles()
  const isWaiting = unsentOnCloud.all().some(({ status }) => status === 'sending')
  // Its client takes them up by itself, whoever connects it.
  if (isWaiting) import('./cloud').then(({ im }) => im.connect()).catch(() => {})
}

/** Sends what an earlier visit or session has left in both kinds of chats. Texts of the chat connection wait in its own
 *  outbox. */
export function resumeChats(): void {
  bus.on('sessionChange', resume)
  resume()
}

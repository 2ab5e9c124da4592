import { bus } from '@/platform/bus'
import { storedSession } from '@/store/session'
import { unsentOnCloud } from '@/store/unsent'
import { resumeFiles } from './sentFiles'

function resume(): void {
  if (!storedSession()) return
  resumeFiles()
  const isWaiting = unsentOnCloud.all().some(({ status }) => status === 'sending')
  // Once connected, the cloud's client sends its waiting messages by itself.
  if (isWaiting) import('./cloud').then(({ im }) => im.connect()).catch(() => {})
}

/** Continues sending files in socket chats and messages on the IM cloud that were left unsent when the app closed or the
 *  session expired. A logout deletes them. */
export function resumeChats(): void {
  bus.on('sessionChange', resume)
  resume()
}

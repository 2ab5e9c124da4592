import { bus } from '@/platform/bus'
import { insist } from '@/platform/late'
import { storedSession } from '@/store/session'
import { unsentOnCloud } from '@/store/unsent'
import { resumeFiles } from './sentFiles'

function resume(): void {
  if (!storedSession()) return
  resumeFiles()
  const isWaiting = unsentOnCloud.all().some(({ status }) => status === 'sending')
  // Once connected, the cloud's client sends its waiting messages by itself.
  if (isWaiting)
    insist(() => import('./cloud'))
      .then(({ im }) => im.connect())
      .catch(() => {})
}

/** Continues what the app was sending when it closed or the session expired: the files of socket chats, and all
 *  messages of chats on the IM cloud. */
export function resumeChats(): void {
  bus.on('sessionChange', resume)
  resume()
}

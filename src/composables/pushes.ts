/** Shows push messages, and opens their pages on a tap. */
import { announce } from '@/platform/announce'
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { currentPage } from '@/platform/pages'
import { codeFor } from '@/platform/present'
import { notify, pushMessages, type PushPayload } from '@/platform/push'

/** The type of push messages about chats on the IM cloud. `show` ignores them: `useHostedConversations` has its own
 *  banner for unread messages. */
const IM_MESSAGE = 'im'

function show(payload: PushPayload): void {
  const { title, content, type } = payload
  if (!title || type === IM_MESSAGE) return
  const [path = '', peer = ''] = (payload.path ?? '').split('?')
  const page = document.hidden ? undefined : currentPage()
  const isChat = path.includes('/chat/') && path === `/${page?.route}`
  if (isChat && page?.rawQuery.split('&').includes(peer)) return
  if (!isChat && page?.ops.lists?.(payload)) announce(`${title} ${content}`)
  else notify({ title, content, payload })
}

export function hearPushes(): void {
  pushMessages.onClick(async (payload) => (await codeFor(() => import('./notice'))).openNotice(payload.path, payload))
  pushMessages.onMessage(show)
  // Delayed, because the first page needs the browser's few connections.
  const listen = () => void setTimeout(pushMessages.listen, 2000)
  app.onShow(listen)
  // After a change of network the old stream may be dead without an error. `network.ts` also emits this event (not
  // `isTrusted`), but after each lost request: on a weak line a new stream each time would only add requests.
  addEventListener('online', ({ isTrusted }) => isTrusted && pushMessages.listen())
  app.onHide(pushMessages.pause)
  // At a logout the phone gets a new push id, since messages for the previous user may still arrive at the old one.
  // `pushMessages.listen` connects with the new id.
  bus.on('sessionChange', pushMessages.listen)
  listen()
}

/** Shows push messages while the app runs, and opens their pages on a tap. */
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { currentPage } from '@/platform/pages'
import { codeFor } from '@/platform/present'
import { notify, pushMessages, type PushPayload } from '@/platform/push'

/** The type of push messages about chats on the IM cloud. The cloud's own client shows them. */
const IM_MESSAGE = 'im'

/** Whether the page on top shows the message anyway: the chat that it belongs to, or a list that contains it. */
function isInView(payload: PushPayload): boolean {
  const [path = '', peer = ''] = (payload.path ?? '').split('?')
  const page = currentPage()
  if (document.hidden || !page) return false
  if (path.includes('/chat/') && path === `/${page.route}`) return page.rawQuery.split('&').includes(peer)
  return Boolean(page.ops.lists?.(payload))
}

export function hearPushes(): void {
  pushMessages.onClick(async (payload) => (await codeFor(() => import('./notice'))).openNotice(payload.path, payload))
  pushMessages.onMessage((payload) => {
    const { title, content, type } = payload
    if (title && type !== IM_MESSAGE && !isInView(payload)) notify({ title, content, payload })
  })
  // Delayed, because the first page needs the browser's few connections.
  const listen = () => void setTimeout(pushMessages.listen, 2000)
  app.onShow(listen)
  app.onHide(pushMessages.pause)
  // Connects anew, so that no messages for the previous user arrive.
  bus.on('sessionChange', pushMessages.listen)
  listen()
}

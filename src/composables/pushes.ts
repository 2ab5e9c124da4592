/** Shows push messages while the app runs, and opens their pages on a tap. */
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { currentPage } from '@/platform/pages'
import { codeFor } from '@/platform/present'
import { notify, pushMessages } from '@/platform/push'

/** The type of messages from the hosted messaging service. The service's own client shows them. */
const IM_MESSAGE = 'im'

const MESSAGE_CENTRE = 'pages/IM/conversations/conversations'

/** Whether the page on top shows the message by itself. A conversation does, and so does the message centre for
 *  messages of the hosted service. */
function isInView(address = ''): boolean {
  const [path = '', peer = ''] = address.split('?')
  const { route = '', rawQuery = '' } = currentPage() ?? {}
  if (document.hidden || !path.includes('/chat/')) return false
  if (path === `/${route}`) return rawQuery.split('&').includes(peer)
  return route === MESSAGE_CENTRE && path.startsWith('/pages/IM/')
}

export function hearPushes(): void {
  pushMessages.onClick(async (payload) => (await codeFor(() => import('./notice'))).openNotice(payload.path, payload))
  pushMessages.onMessage((payload) => {
    const { title, content, path, type } = payload
    if (title && type !== IM_MESSAGE && !isInView(path)) notify({ title, content, payload })
  })
  // Delayed, because the first page needs the browser's few connections.
  const listen = () => void setTimeout(pushMessages.listen, 2000)
  app.onShow(listen)
  app.onHide(pushMessages.pause)
  // Connects anew, so that no messages for the previous user arrive.
  bus.on('sessionChange', pushMessages.listen)
  listen()
}

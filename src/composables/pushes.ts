/** What is pushed to this phone while the app runs: who is called, and where a tap leads. */
import { app } from '@/platform/app'
import { bus } from '@/platform/bus'
import { currentPage } from '@/platform/pages'
import { codeFor } from '@/platform/present'
import { notify, pushMessages } from '@/platform/push'

/** Marks the messages of the hosted messaging service, whose own client shows them. */
const IM_MESSAGE = 'im'

const MESSAGE_CENTRE = 'pages/IM/conversations/conversations'

/** Whoever has the conversation open sees the message there, and the hosted service's message centre rings by itself.
 *  Other pages don't show what is new. */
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
  // The first screen has the connections to itself.
  const listen = () => void setTimeout(pushMessages.listen, 2000)
  app.onShow(listen)
  app.onHide(pushMessages.pause)
  // After a logout nothing arrives under the last person's id.
  bus.on('sessionChange', pushMessages.listen)
  listen()
}

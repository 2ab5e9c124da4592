/** Push messages. They come as an event stream from the back end's host, which knows this phone by its client id. */
import { bus, useBus } from './bus'
import { services } from './local'
import { lastingId } from './system'

export interface PushPayload {
  title?: string
  content?: string
  path?: string
  type?: string
  /** The id of the notice that the message announces. */
  id?: number
}

export interface Banner {
  title: string
  content?: string
  payload: PushPayload
}

export const PUSH_ID_KEY = 'pushClientId'

type Hear = (payload: PushPayload) => void
let stream: EventSource | undefined

const mayNotify = () => globalThis.Notification?.permission === 'granted'

export const pushMessages = {
  clientId: async (): Promise<string> => lastingId(PUSH_ID_KEY),
  /** A message without a title isn't shown. It only makes the open lists and counts load anew. */
  onMessage: (hear: Hear) => useBus('platformPush', hear),
  onClick: (hear: Hear) => useBus('platformPushClick', hear),
  clicked: (payload: PushPayload) => bus.emit('platformPushClick', payload),
  /** Of several tabs, the one shown last shows the messages. */
  listen(): void {
    if (document.hidden) return
    stream?.close()
    stream = new EventSource(`${services.host}/_platform/push?clientid=${lastingId(PUSH_ID_KEY)}`)
    stream.onmessage = ({ data }) => bus.emit('platformPush', JSON.parse(String(data)))
    // Makes the open lists and counts load anew, since messages may have been missed while the stream was closed.
    stream.onopen = () => bus.emit('platformPush', {})
  },
  /** Closes the stream while the app is hidden, since browsers allow only few connections to a host. An app that may
   *  show notifications keeps the stream. */
  pause(): void {
    if (mayNotify()) return
    stream?.close()
    stream = undefined
  },
}

export function notify(notice: Banner): void {
  if (mayNotify() && document.visibilityState === 'hidden') {
    const shown = new Notification(notice.title, { body: notice.content })
    shown.onclick = () => {
      window.focus()
      pushMessages.clicked(notice.payload)
    }
  } else bus.emit('platformNotice', notice)
}

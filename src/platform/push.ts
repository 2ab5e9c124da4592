/** Push messages: a client id, and an event stream from the local back end that is keyed by it. */
import { bus, useBus } from './bus'
import { services } from './local'
import { lastingId } from './system'

export interface PushPayload {
  title?: string
  content?: string
  path?: string
  type?: string
  /** The notice that it tells of. */
  id?: number
}

export interface Banner {
  title: string
  content?: string
  payload: PushPayload
}

/** Where the phone's id is stored. */
export const PUSH_ID = 'pushClientId'

type Hear = (payload: PushPayload) => void
let stream: EventSource | undefined

const mayNotify = () => globalThis.Notification?.permission === 'granted'

export const push = {
  clientId: async (): Promise<string> => lastingId(PUSH_ID),
  /** One without a title calls nobody: what is unread may have changed. */
  onMessage: (hear: Hear) => useBus('platformPush', hear),
  onClick: (hear: Hear) => useBus('platformPushClick', hear),
  clicked: (payload: PushPayload) => bus.emit('platformPushClick', payload),
  /** Messages arrive from now on, and here rather than in a tab that was shown before. A back end without them ends the stream for good, and nothing else happens. */
  listen(): void {
    if (document.hidden) return
    stream?.close()
    stream = new EventSource(`${services.host}/_platform/push?clientid=${lastingId(PUSH_ID)}`)
    stream.onmessage = ({ data }) => bus.emit('platformPush', JSON.parse(String(data)))
    // Also after a lost connection.
    stream.onopen = () => bus.emit('platformPush', {})
  },
  /** For a hidden app: where nobody would see a message, the stream gives back one of the browser's few connections. */
  pause(): void {
    if (mayNotify()) return
    stream?.close()
    stream = undefined
  },
}

/** A notification of the browser where it is permitted, else a banner inside the app. */
export function notify(notice: Banner): void {
  if (mayNotify() && document.visibilityState === 'hidden') {
    const shown = new Notification(notice.title, { body: notice.content })
    shown.onclick = () => {
      window.focus()
      push.clicked(notice.payload)
    }
  } else bus.emit('platformNotice', notice)
}

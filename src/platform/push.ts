/** Push messages: a client id, and an event stream from the local back end that is keyed by it. */
import { services } from './local'
import { storage } from './storage'
import { bus } from './bus'

export interface PushPayload {
  title?: string
  content?: string
  path?: string
  type?: string
}

type Hear = (payload: PushPayload) => void
const heard: { message: Hear[]; click: Hear[] } = { message: [], click: [] }

export const push = {
  async clientId(): Promise<string> {
    const known = storage.get<string>('pushClientId')
    const id = known || crypto.randomUUID().replaceAll('-', '')
    if (!known) storage.set('pushClientId', id)
    return id
  },
  onMessage: (hear: Hear) => void heard.message.push(hear),
  onClick: (hear: Hear) => void heard.click.push(hear),
  clicked: (payload: PushPayload) => heard.click.forEach((hear) => hear(payload)),
  async listen(): Promise<void> {
    const stream = new EventSource(`${services.host}/_platform/push?clientid=${await push.clientId()}`)
    stream.onmessage = ({ data }) => {
      const payload = JSON.parse(String(data)) as PushPayload
      heard.message.forEach((hear) => hear(payload))
    }
  },
}

/** A notification of the browser where it is permitted, else a banner inside the app. */
export function notify(notice: { title: string; content: string; payload: PushPayload }): void {
  if (globalThis.Notification?.permission === 'granted' && document.visibilityState === 'hidden') {
    const shown = new Notification(notice.title, { body: notice.content })
    shown.onclick = () => {
      window.focus()
      push.clicked(notice.payload)
    }
  } else bus.emit('platformNotice', notice)
}

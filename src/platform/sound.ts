import { app } from './app'
import { localPath } from './localFiles'

/** Failures are ignored: before the first tap, for example, browsers refuse to play. */
export const playSound = (src: string): void => void new Audio(src).play().catch(() => {})

interface Listeners {
  started(): void
  stopped(path: string): void
  failed(): void
}

const FORMATS = ['audio/mp4', 'audio/webm', 'audio/ogg']

let listeners: Listeners
let running: MediaRecorder | undefined
/** Whether the user still holds the record button. If not, the recording ends as soon as the microphone is open. */
let wanted = false
/** Whether the microphone is being opened. Meanwhile a second press must not open it again: `stop` would end only one
 *  of the two recordings. */
let opening = false

async function record(): Promise<void> {
  const stream = await app.covered(() => navigator.mediaDevices.getUserMedia({ audio: true }))
  const mimeType = FORMATS.find((type) => MediaRecorder.isTypeSupported(type))
  const recorder = new MediaRecorder(stream, { mimeType })
  const parts: Blob[] = []
  recorder.addEventListener('dataavailable', ({ data }) => parts.push(data))
  recorder.addEventListener('stop', () => {
    stream.getTracks().forEach((track) => track.stop())
    running = undefined
    const type = recorder.mimeType.replace(/;.*/, '')
    const file = new File(parts, `voice.${type === 'audio/mp4' ? 'm4a' : type.split('/')[1]}`, { type })
    listeners.stopped(localPath(file))
  })
  recorder.start()
  running = recorder
  listeners.started()
  if (!wanted) recorder.stop()
}

export const recorder = {
  /** Browsers record on secure origins only. */
  available: (): boolean => Boolean(navigator.mediaDevices && globalThis.MediaRecorder),
  start(given: Listeners): void {
    if (running) return
    listeners = given
    wanted = true
    if (opening) return
    opening = true
    record()
      .catch(() => listeners.failed())
      .finally(() => (opening = false))
  },
  stop(): void {
    wanted = false
    running?.stop()
  },
}

import { app } from './app'
import { PlatformError } from './failure'
import { localPath } from './localFiles'

/** Failures are ignored: before the first tap, for example, browsers refuse to play. */
export const playSound = (src: string): void => void new Audio(src).play().catch(() => {})

interface Recording {
  path: string
  file: File
}
type Failure = { errMsg: string; code: number }

const FORMATS = ['audio/mp4', 'audio/webm', 'audio/ogg']

const heard = {
  start: () => {},
  stop: (_: Recording) => {},
  error: (_: Failure) => {},
}
let running: MediaRecorder | undefined
/** Whether the user still holds the record button. If not, the recording ends as soon as the microphone is open. */
let wanted = false
/** Whether the microphone is being opened. Meanwhile a second press must not open a second stream, since only one of
 *  them would be closed. */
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
    heard.stop({ path: localPath(file), file })
  })
  recorder.start()
  running = recorder
  heard.start()
  if (!wanted) recorder.stop()
}

/** Only the listeners registered last are called. */
export const recorder = {
  /** Browsers record on secure origins only. */
  available: (): boolean => Boolean(navigator.mediaDevices && globalThis.MediaRecorder),
  onStart: (hear: () => void): void => void (heard.start = hear),
  onStop: (hear: (recording: Recording) => void): void => void (heard.stop = hear),
  onError: (hear: (failure: Failure) => void): void => void (heard.error = hear),
  start(): void {
    if (running) return
    wanted = true
    if (opening) return
    opening = true
    record()
      .catch(() => {
        wanted = false
        heard.error(new PlatformError('recorder:fail No microphone', 2, '无法使用麦克风'))
      })
      .finally(() => (opening = false))
  },
  stop(): void {
    wanted = false
    running?.stop()
  },
}

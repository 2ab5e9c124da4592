/** Uploads pictures, videos, recordings and documents, and sends them in socket chats. */
import { uploadDocument, uploadFile } from '@/api/upload'
import { messageKind, type ChatMessageType } from '@/model/chat'
import { modal, ShowToast } from '@/platform/dialogs'
import { onReturn, usePage, type PageInstance } from '@/platform/pages'
import { tabUserId } from '@/store/session'
import { unsentList } from '@/store/unsent'
import { unsentFiles } from '@/store/unsentFiles'
import { newChatNo, sendInChat } from './frames'

interface FileMessage {
  chatNo: string
  receiver: string
  type: ChatMessageType
  /** Of a recording, in ms. */
  duration?: number
  /** True if the upload has failed and the user hasn't decided yet whether to try again. */
  failed?: boolean
}
const kept = unsentList<FileMessage>('files', ({ chatNo }) => chatNo)
/** The messages that are being sent, by `chatNo`. The value is the upload, once it has begun. */
const underWay = new Map<string, Promise<string> | undefined>()

async function uploadContent({ type, duration }: FileMessage, path: string): Promise<string> {
  if (type === messageKind.file) return JSON.stringify(await uploadDocument(path, 'file', {}))
  const key = (await uploadFile({ filelist: [path], type: 'chat' })).data[0]!.path
  return type === messageKind.voice ? JSON.stringify({ path: key, duration }) : key
}

type ShowBusy = PageInstance['showBusy']

async function deliver(message: FileMessage, path: string | undefined, showBusy: ShowBusy): Promise<void> {
  const upload = path && !message.failed ? uploadContent(message, path).catch(() => '') : undefined
  underWay.set(message.chatNo, upload)
  const content = await upload?.finally(showBusy('上传中'))
  if (!tabUserId()) return
  if (path && !content) {
    // The user decides whether to drop the file: a recording or a video may exist nowhere else.
    const { confirm, cancel } = await modal({
      title: '上传失败',
      content: '消息还没有发出，放弃后不会保留',
      confirmText: '重试',
      cancelText: '放弃',
    })
    const again = { ...message, failed: !confirm }
    if (!cancel && isKept(message)) kept.put(again)
    if (confirm) return deliver(again, path, showBusy)
    // The user has closed the dialog without an answer, for example with the phone's back button. `resumeFiles` asks
    // again when the user returns to the chat or restarts the app.
    if (!cancel) return void underWay.delete(message.chatNo)
  }
  if (content && isKept(message)) sendInChat(message.receiver, message.type, content, message.chatNo)
  kept.remove(message.chatNo)
  underWay.delete(message.chatNo)
  unsentFiles.remove(message.chatNo).catch(() => {})
}

/** Returns false once the message has been sent or dropped, perhaps by another tab. */
const isKept = ({ chatNo }: FileMessage) => Boolean(kept.get(chatNo))

async function resume(message: FileMessage, showBusy: ShowBusy) {
  underWay.set(message.chatNo, undefined)
  const path = await unsentFiles.restore(message.chatNo).catch(() => undefined)
  if (!path && isKept(message)) ShowToast('上传失败')
  await deliver(message, path, showBusy)
}

/** Resumes sending the files that were left unsent: all, or only those to `receiver`. */
export function resumeFiles(receiver?: string, showBusy: ShowBusy = () => () => {}): void {
  for (const left of kept.all())
    if (left.receiver === (receiver ?? left.receiver) && !underWay.has(left.chatNo)) void resume(left, showBusy)
}

export function useSentFiles(receiver: string) {
  const { showBusy } = usePage()
  function resumeOwn() {
    // Shows that files are still being uploaded. Otherwise the user might send them again.
    for (const left of kept.all())
      if (left.receiver === receiver) void underWay.get(left.chatNo)?.finally(showBusy('上传中', { mask: false }))
    resumeFiles(receiver, showBusy)
  }
  resumeOwn()
  onReturn(resumeOwn)

  return (type: ChatMessageType, path: string, duration?: number): void => {
    const message = { chatNo: newChatNo(), receiver, type, duration }
    kept.put(message)
    // If there is no room to store the file, the message is still sent now.
    unsentFiles.put(message.chatNo, path).catch(() => {})
    void deliver(message, path, showBusy)
  }
}

/** Pictures, videos, recordings and documents for the chat connection: stored first, then sent, whatever page is open by
 *  then. What a reload has broken off goes out at the next start. */
import { uploadDocument, uploadFile } from '@/api/upload'
import { messageKind, type ChatMessageType } from '@/model/chat'
import { modal, ShowToast } from '@/platform/dialogs'
import { onReturn, usePage, type PageInstance } from '@/platform/pages'
import { openedForUser } from '@/store/session'
import { unsentList } from '@/store/unsent'
import { unsentFiles } from '@/store/unsentFiles'
import { newChatNo, sayTo } from './frames'

interface FileMessage {
  chatNo: string
  receiver: string
  type: ChatMessageType
  /** Of a recording, in ms. */
  duration?: number
  /** Its upload has failed, and whether to try again was not answered yet. */
  failed?: boolean
}
const kept = unsentList<FileMessage>('files', ({ chatNo }) => chatNo)
/** By `chatNo`, with the upload once it has begun. */
const underWay = new Map<string, Promise<string> | undefined>()

/** Answers what the message says. */
async function store({ type, duration }: FileMessage, path: string): Promise<string> {
  if (type === messageKind.file) return JSON.stringify(await uploadDocument(path, 'file', {}))
  const key = (await uploadFile({ filelist: [path], type: 'chat' })).data[0]!.path
  return type === messageKind.voice ? JSON.stringify({ path: key, duration }) : key
}

type ShowBusy = PageInstance['showBusy']

async function deliver(message: FileMessage, path: string | undefined, showBusy: ShowBusy): Promise<void> {
  const upload = path && !message.failed ? store(message, path).catch(() => '') : undefined
  underWay.set(message.chatNo, upload)
  const content = await upload?.finally(showBusy('上传中'))
  // Its writer has logged out.
  if (!openedForUser()) return
  if (path && !content) {
    // What was recorded, or filmed, exists nowhere else.
    const says = { title: '上传失败', content: '消息还没有发出，要重新上传吗？', confirmText: '重试' }
    const { confirm, cancel } = await modal(says)
    const again = { ...message, failed: !confirm }
    // Another tab may have sent it meanwhile.
    if (!cancel && isKept(message)) kept.put(again)
    if (confirm) return deliver(again, path, showBusy)
    // The phone's back, or a notice, has closed the question: it comes again with the chat.
    if (!cancel) return void underWay.delete(message.chatNo)
  }
  // Another tab may have sent it meanwhile.
  if (content && isKept(message)) sayTo(message.receiver, message.type, content, message.chatNo)
  kept.remove(message.chatNo)
  underWay.delete(message.chatNo)
  unsentFiles.remove(message.chatNo).catch(() => {})
}

const isKept = ({ chatNo }: FileMessage) => Boolean(kept.get(chatNo))

async function resume(message: FileMessage, showBusy: ShowBusy) {
  underWay.set(message.chatNo, undefined)
  const path = await unsentFiles.restore(message.chatNo).catch(() => undefined)
  // Another tab may have sent it meanwhile.
  if (!path && isKept(message)) ShowToast('上传失败')
  await deliver(message, path, showBusy)
}

/** Sends what an earlier visit has left, to this receiver or to everybody. */
export function resumeFiles(receiver?: string, showBusy: ShowBusy = () => () => {}): void {
  for (const left of kept.all())
    if (left.receiver === (receiver ?? left.receiver) && !underWay.has(left.chatNo)) void resume(left, showBusy)
}

export function useSentFiles(receiver: string) {
  const { showBusy } = usePage()
  function resumeOwn() {
    // Whoever comes back to see whether it has left would send it again.
    for (const left of kept.all())
      if (left.receiver === receiver) void underWay.get(left.chatNo)?.finally(showBusy('上传中', { mask: false }))
    resumeFiles(receiver, showBusy)
  }
  resumeOwn()
  onReturn(resumeOwn)

  return (type: ChatMessageType, path: string, duration?: number): void => {
    const message = { chatNo: newChatNo(), receiver, type, duration }
    kept.put(message)
    // Without room for its file the message still leaves; only after a reload would it fail.
    unsentFiles.put(message.chatNo, path).catch(() => {})
    void deliver(message, path, showBusy)
  }
}

import type { ImConversation } from '@/platform/im/records'

const contents: Record<string, string> = {
  video: '[视频消息]',
  audio: '[语音消息]',
  image: '[图片消息]',
  file: '[文件消息]',
  order: '[自定义消息:订单]',
}

export function summaryOf({ type: scene, data, lastMessage }: ImConversation, ownId: string | number): string {
  const { senderId, senderData, recalled, read, type, payload } = lastMessage
  const own = senderId === String(ownId)
  const { name } = scene === 'private' ? data : senderData
  if (recalled) return `${own ? '你' : `"${name}"`}撤回了一条消息`
  const content = type === 'text' ? (payload.text ?? '') : (contents[type] ?? '[[未识别内容]]')
  return `${own && read === false ? '[未读]' : ''}${own ? '我' : name}:${content}`
}

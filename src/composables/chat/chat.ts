import { push } from '@/platform/pages'
import { useSocket, type ChatFrame } from '@/store/socket'

/** Opens the chat connection, or restarts an open one. */
export function openUniImMessage(): void {
  const socket = useSocket()
  if (socket.chatSocketStatus) socket.websocketClose()
  else socket.websocketInit()
}

/** Opens the chat with the person who has this chat number. The name is shown until the person's record has loaded. */
export const chatUniImMessageToUser = (rid: string | number, name?: string) =>
  push({ path: '/pages/chat/chat', query: { rid, to: { name } } })

export const sendMessage = (frame: ChatFrame) => useSocket().websocketSend(frame)

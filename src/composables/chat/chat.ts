import { push } from '@/platform/pages'
import { useSocket, type ChatFrame } from '@/store/socket'

/** Restarts the chat connection, so that it carries the stored credential. */
export function openUniImMessage(): void {
  const socket = useSocket()
  if (socket.chatSocketStatus) socket.websocketClose()
  else socket.websocketInit()
}

/** Opens the chat with the peer of this chat number. */
export const chatUniImMessageToUser = (number: string | number) => push(`/pages/chat/chat?rid=${number}`)

/** Settles once the frame is handed to the connection; fails without one. */
export const sendMessage = (frame: ChatFrame) => useSocket().websocketSend(frame)

/** Builds and sends frames for the chat's WebSocket: messages and requests, for example to block a person. */
import { dropFromPages } from '@/composables/feed/blockAuthor'
import type { Id } from '@/model/answer'
import { frameKind, type ChatMessageType, type ChatRelation, type OutgoingMessage } from '@/model/chat'
import { randomId } from '@/platform/system'
import { ChatRefusal, CHAT_OFFLINE, ownChatNumber, useSocket, type ChatFrame } from '@/store/socket'
import { ShowToast } from '@/platform/dialogs'

/** Returns a new `chatNo`, by which the app recognises a message before the server has given it an id. The `chatNo`
 *  begins with the current time. For an unsent message, the chat shows this time. */
export const newChatNo = (random = 9): string => Date.now() + randomId().slice(0, random)

export function outgoingMessage(
  receiver: string,
  messageType: ChatMessageType,
  content: string,
  chatNo = newChatNo(),
): OutgoingMessage {
  return { messageType, hasImage: false, content, sort: 1, sender: ownChatNumber(), receiver, chatNo }
}

export const sendInChat = (receiver: string, type: ChatMessageType, content: string, chatNo?: string): void =>
  void useSocket().websocketSend({
    serverType: frameKind.message,
    receiver,
    subData: outgoingMessage(receiver, type, content, chatNo),
  })

export const requestFrame = (serverType: number, subData: object = {}): ChatFrame => ({
  serverType,
  [serverType === frameKind.readAll ? 'Receiver' : 'receiver']: ownChatNumber(),
  subData,
})

/** Sends a request. After a failure a toast gives the reason, and the result is undefined. */
export const requestAfterTap = <T = { data?: boolean }>(serverType: number, subData?: object): Promise<T | undefined> =>
  useSocket()
    .ask<T | undefined>(requestFrame(serverType, subData))
    .then((answer) => answer ?? ({} as T))
    // If the server has refused the request, the socket store has already shown the reason.
    .catch((failure) => void (failure instanceof ChatRefusal || ShowToast(CHAT_OFFLINE)))

/** The flags of the user's relation to another person. A request with the number `action` sets the flag, and one with
 *  `action` + 1 removes it. */
const relations = {
  isBlocked: { action: 0, word: '拉黑' },
  IsMute: { action: 2, word: '屏蔽' },
  isFollowing: { action: 4, word: '关注' },
}

/** The menu entry that switches one flag of a relation. */
export function relationToggle(
  chatWithUserId: number,
  relation: ChatRelation | undefined,
  flag: keyof ChatRelation,
  other?: Id,
) {
  const { action, word } = relations[flag]
  const on = Boolean(relation?.[flag])
  return {
    name: on ? `取消${word}` : word,
    async run() {
      const done = await requestAfterTap(frameKind.relation, {
        chatWithUserId,
        action: action + Number(on),
        expireTime: 0,
      })
      if (done && flag === 'isBlocked' && !on) dropFromPages({ author: other })
      return done
    },
  }
}

/** The messages of one conversation on the chat connection, kept in step with the server and other pages. */
import { shallowRef, watch } from 'vue'
import type { Id } from '@/model/answer'
import type { ChatMessage, OutgoingMessage, SendStatus } from '@/model/chat'
import { useBus } from '@/platform/bus'
import { isMessage, ownChatNumber, retriableMessages, useSocket } from '@/store/socket'
import { chatTime } from '@/utils/chatTime'
import { sameId } from '@/utils/sameId'
import { isConfirmed, mergeRecords, type HeldMessage } from './heldMessages'

/** `heard` runs when the peer has written. */
export function useChatMessages(rid: string, heard: () => void) {
  const socket = useSocket()
  const messages = shallowRef<HeldMessage[]>([])

  function take(records: ChatMessage[]) {
    messages.value = mergeRecords(messages.value, records, ownChatNumber())
    // The server has these messages, even if its answer was lost.
    for (const { chatNo } of records.filter(isConfirmed)) if (chatNo) retriableMessages.remove(chatNo)
  }
  function drop({ key }: HeldMessage) {
    messages.value = messages.value.filter((one) => one.key !== key)
    retriableMessages.remove(key)
  }

  /** Adds this chat's unsent messages to the list. A message's `chatNo` begins with the time of writing, in ms. */
  function showUnsent(unsent: OutgoingMessage[], isSendSuccess: 'sending' | false) {
    for (const { hasImage: _, ...message } of unsent) {
      if (!sameId(message.receiver, rid) || messages.value.some(({ key }) => key === message.chatNo)) continue
      const timestamp = chatTime.datetimesFormat(Number(message.chatNo.slice(0, 13)), '')
      take([{ ...message, id: '', timestamp, isSendSuccess }])
    }
  }

  // Shows the messages in the outbox, including those from an earlier visit or from another page.
  watch(
    () => socket.outbox.filter(isMessage).map(({ subData }) => subData as OutgoingMessage),
    (waiting) => showUnsent(waiting, 'sending'),
    { immediate: true, flush: 'sync' },
  )

  useBus('sendChatMsgStatus', ({ chatNo, IsSendSuccess, messageId }: SendStatus) => {
    const sent = messages.value.find(({ key }) => key === chatNo)
    if (sent) take([{ ...sent, id: IsSendSuccess ? messageId : '', isSendSuccess: IsSendSuccess }])
  })
  useBus('chatNewMsg', (record: ChatMessage) => {
    const involves = (number: string) => sameId(record.sender, number) || sameId(record.receiver, number)
    if (!involves(rid) || !involves(ownChatNumber())) return
    take([record])
    if (sameId(record.sender, rid)) heard()
  })
  // Messages may also have been deleted on another device of this user.
  useBus('deleteChatMsg', ({ messagesIds = [] }: { messagesIds?: Id[] }) =>
    messages.value.filter(({ id }) => messagesIds.some((gone) => sameId(gone, id))).forEach(drop),
  )
  useBus('editChatMsg', ({ messageId, content }: { messageId: Id; content: string }) => {
    const edited = messages.value.find(({ id }) => sameId(id, messageId))
    if (edited) take([{ ...edited, content }])
  })

  return { messages, take, drop, showUnsent }
}

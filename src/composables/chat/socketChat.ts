/** One open conversation on the chat connection. */
import { ref, watch } from 'vue'
import { frameKind, type ChatHistory, type ChatMessage } from '@/model/chat'
import { ShowToast } from '@/platform/dialogs'
import { onHide, onShow, usePage } from '@/platform/pages'
import { CHAT_OFFLINE, ChatRefusal, retriableMessages, useSocket } from '@/store/socket'
import { chatTime } from '@/utils/chatTime'
import type { LoadingState } from '../load'
import { useChatMessages } from './chatMessages'
import { useChatPeer } from './chatPeer'
import { requestAfterTap, requestFrame, sendInChat } from './frames'
import { isConfirmed, isLater, withoutDeleted, type HeldMessage } from './heldMessages'

const PAGE = 10
/** How far the phone's clock may be ahead of the server's, in ms. */
const CLOCK_ERROR = 5 * 60_000

export function useSocketChat(rid: string) {
  const socket = useSocket()
  const { showBusy } = usePage()
  const { messages, take, drop, showUnsent } = useChatMessages(rid, () => markRead())
  const { peer, chatId, takePeer, readPeer, toggle } = useChatPeer(rid)
  const state = ref<LoadingState>(rid ? 'loading' : 'empty')
  const hasMore = ref(true)

  async function readPage(page: number): Promise<ChatMessage[]> {
    const asked = requestFrame(frameKind.history, { withUserNo: rid, page, pageSize: PAGE })
    const answer = await socket.ask<ChatHistory>(asked)
    takePeer(answer)
    const records = (answer.users ?? []).toReversed()
    take(records)
    messages.value = withoutDeleted(messages.value, records, page === 1)
    if (records.length < PAGE) hasMore.value = false
    return records
  }

  let shown = false
  /** Set after a lost connection, until the missed messages have loaded. They come after the message `after`. */
  let gap: { after?: HeldMessage } | undefined

  /** Marks all messages up to the newest as read, but not while some of them may be missing. */
  function markRead() {
    const last = messages.value.findLast(isConfirmed)
    if (!shown || gap || state.value !== 'shown' || !last) return
    socket.markRead(chatId(), last.id)
  }

  /** Reads the newest page of the history. Older pages follow as far back as the lost connection and the time `since`.
   *  Returns whether that has succeeded. */
  async function catchUp(since = Infinity): Promise<boolean> {
    if (!shown || !rid) return false
    const closing = gap
    const isTooNew = (oldest: ChatMessage) =>
      (closing && (!closing.after || isLater(oldest, closing.after))) ||
      Number(chatTime.toTimestamp(oldest.timestamp)) > since
    const isOpen = (records: ChatMessage[]) => records.length === PAGE && isTooNew(records[0]!)
    try {
      for (let page = 1; isOpen(await readPage(page));) page++
      if (gap === closing) gap = undefined
      showUnsent(retriableMessages.all(), false)
      // These messages may have been sent again or deleted in another tab.
      for (const one of messages.value) if (one.isSendSuccess === false && !retriableMessages.get(one.key)) drop(one)
      state.value = 'shown'
      markRead()
      return true
    } catch (failure) {
      // While the connection is being made, the chat keeps loading. Once connected, it asks again.
      if (state.value !== 'shown')
        state.value = failure instanceof ChatRefusal ? 'empty' : socket.chatSocketTask ? 'loading' : 'failed'
      return false
    }
  }

  const loadingOlder = ref(false)
  async function loadMore() {
    if (loadingOlder.value || gap || !hasMore.value || state.value !== 'shown') return
    loadingOlder.value = true
    const confirmed = messages.value.filter(isConfirmed)
    const [oldest] = confirmed
    try {
      for (let page = Math.floor(confirmed.length / PAGE) + 1; hasMore.value; page++) {
        const [first] = await readPage(page)
        if (!first || !oldest || isLater(oldest, first)) break
      }
    } catch {
      // Scrolling to the top again repeats the request.
    }
    loadingOlder.value = false
  }

  watch(
    () => socket.chatSocketTask,
    (task) => {
      if (task) return
      if (state.value === 'shown') gap = { after: gap ? gap.after : messages.value.findLast(isConfirmed) }
      else if (state.value === 'loading') state.value = 'failed'
    },
    { flush: 'sync' },
  )
  watch(
    () => socket.chatSocketStatus,
    (open) => open && catchUp(),
  )
  onShow(() => {
    shown = true
    socket.websocketInit()
    void catchUp()
  })
  onHide(() => (shown = false))

  return {
    messages,
    state,
    hasMore,
    loadingOlder,
    peer,
    reload() {
      socket.websocketInit()
      return catchUp()
    },
    loadMore,
    async retry(failed: HeldMessage) {
      // If only the answer was lost, the history has the message by now.
      const hasLooked = await catchUp(failed.time - CLOCK_ERROR).finally(showBusy('发送中', { mask: false }))
      if (!socket.chatSocketStatus) ShowToast(CHAT_OFFLINE)
      if (!hasLooked || !retriableMessages.get(failed.key)) return
      sendInChat(rid, failed.messageType, failed.content)
      drop(failed)
    },
    async remove(message: HeldMessage) {
      if (
        !isConfirmed(message) ||
        (await requestAfterTap(frameKind.deleteMessages, { messagesIds: [message.id] }))?.data
      )
        drop(message)
    },
    readPeer,
    toggle,
  }
}

/** One open conversation of the chat connection: its messages, each once, and how the user stands to the peer. */
import { ref, shallowRef, watch } from 'vue'
import type { Id } from '@/model/answer'
import { frameKind, type ChatHistory, type ChatMessage } from '@/model/chat'
import type { ChatPeer, ChatRelation, OutgoingMessage, SendStatus } from '@/model/chat'
import { useBus } from '@/platform/bus'
import { onHide, onShow } from '@/platform/pages'
import { ChatRefusal, isMessage, ownNumber, refusedMessages, useSocket } from '@/store/socket'
import { chatTime } from '@/utils/chatTime'
import { sameId } from '@/utils/sameId'
import type { LoadingState } from '../load'
import { command, relationToggle, requestFrame, sayTo } from './frames'
import { isConfirmed, isLater, merged, withoutDeleted, type HeldMessage } from './heldMessages'

const PAGE = 10

export function useSocketChat(rid: string) {
  const socket = useSocket()
  const messages = shallowRef<HeldMessage[]>([])
  const state = ref<LoadingState>(rid ? 'loading' : 'empty')
  const hasMore = ref(true)
  const peer = ref<ChatPeer>()
  let chatId = 0

  const take = (records: ChatMessage[]) => void (messages.value = merged(messages.value, records, ownNumber()))
  function drop({ key }: HeldMessage) {
    messages.value = messages.value.filter((one) => one.key !== key)
    refusedMessages.remove(key)
  }

  /** Shows those that are for this peer and not held yet. A `chatNo` begins with the time of writing. */
  function showUnsent(unsent: OutgoingMessage[], isSendSuccess: 'sending' | false) {
    for (const { hasImage: _, ...message } of unsent) {
      if (!sameId(message.receiver, rid) || messages.value.some(({ key }) => key === message.chatNo)) continue
      const timestamp = chatTime.datetimesFormat(Number(message.chatNo.slice(0, 13)), '')
      take([{ ...message, id: '', timestamp, isSendSuccess }])
    }
  }

  // History

  async function readPage(page: number): Promise<ChatMessage[]> {
    const asked = requestFrame(frameKind.history, { withUserNo: rid, page, pageSize: PAGE })
    const { users, Sender, Receiver, relation, chatWithUserId, is_mutual_following } =
      await socket.ask<ChatHistory>(asked)
    const [own, other] = sameId(Sender.UNumber, rid) ? [Receiver, Sender] : [Sender, Receiver]
    peer.value = { Sender: own, Receiver: other, senderRelation: relation, is_mutual_following }
    chatId = chatWithUserId
    const records = (users ?? []).toReversed()
    take(records)
    messages.value = withoutDeleted(messages.value, records, page === 1)
    if (records.length < PAGE) hasMore.value = false
    return records
  }

  let shown = false
  /** Behind this message others may be missing, from a time without a connection. */
  let gap: { after?: HeldMessage } | undefined

  /** Read is what was on the screen, not what was only asked for. */
  function markRead() {
    const last = messages.value.findLast(isConfirmed)
    if (!shown || gap || state.value !== 'shown' || !last) return
    socket.markRead(chatId, last.id)
  }

  async function catchUp() {
    if (!shown || !rid) return
    const closing = gap
    const isOpen = (records: ChatMessage[]) =>
      closing && records.length === PAGE && (!closing.after || isLater(records[0]!, closing.after))
    try {
      for (let page = 1; isOpen(await readPage(page));) page++
      if (gap === closing) gap = undefined
      showUnsent(refusedMessages.all(), false)
      // The same chat may be open above this page, or in another tab, and have sent them again.
      for (const one of messages.value) if (one.isSendSuccess === false && !refusedMessages.get(one.key)) drop(one)
      state.value = 'shown'
      markRead()
    } catch (failure) {
      if (state.value === 'shown') return
      // A connection that is just being made asks again when it stands.
      state.value = failure instanceof ChatRefusal ? 'empty' : socket.chatSocketTask ? 'loading' : 'failed'
    }
  }

  let loadingOlder = false
  async function loadMore() {
    if (loadingOlder || gap || !hasMore.value || state.value !== 'shown') return
    loadingOlder = true
    const confirmed = messages.value.filter(isConfirmed)
    const [oldest] = confirmed
    try {
      for (let page = Math.floor(confirmed.length / PAGE) + 1; hasMore.value; page++) {
        const [first] = await readPage(page)
        if (!first || !oldest || isLater(oldest, first)) break
      }
    } catch {
      // The next approach asks again.
    }
    loadingOlder = false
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

  // Messages

  // Whatever waits for this peer shows here, also what an earlier visit or another page has sent.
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
    if (!involves(rid) || !involves(ownNumber())) return
    take([record])
    if (sameId(record.sender, rid)) markRead()
  })
  // Another device of this user may delete, too.
  useBus('deleteChatMsg', ({ messagesIds = [] }: { messagesIds?: Id[] }) =>
    messages.value.filter(({ id }) => messagesIds.some((gone) => sameId(gone, id))).forEach(drop),
  )
  useBus('editChatMsg', ({ messageId, content }: { messageId: Id; content: string }) => {
    const edited = messages.value.find(({ id }) => sameId(id, messageId))
    if (edited) take([{ ...edited, content }])
  })

  // The peer

  /** How many changes of the relation are on their way. */
  let turning = 0

  async function readPeer() {
    const info = await command<ChatPeer>(frameKind.peer, { withUserNo: rid })
    if (info?.Receiver && !turning && sameId(info.Receiver.UNumber, rid)) peer.value = info
  }

  function show(flag: keyof ChatRelation, on: boolean) {
    const { senderRelation, is_mutual_following, ...people } = peer.value!
    const following = ((is_mutual_following & 2) + Number(on)) as typeof is_mutual_following
    peer.value = {
      ...people,
      senderRelation: { ...senderRelation, [flag]: on },
      is_mutual_following: flag === 'isFollowing' ? following : is_mutual_following,
    }
  }

  /** It turns at once, and back when it fails: on a slow line a further tap would undo it. */
  function toggle(flag: keyof ChatRelation) {
    const relation = peer.value?.senderRelation
    const { name, run } = relationToggle(chatId, relation, flag, peer.value?.Receiver.Uid)
    async function turn() {
      if (!relation) return
      show(flag, !relation[flag])
      turning++
      const done = await run()
      turning--
      if (done) await readPeer()
      else show(flag, relation[flag])
    }
    return { name, run: turn }
  }

  return {
    messages,
    state,
    hasMore,
    peer,
    reload() {
      socket.websocketInit()
      return catchUp()
    },
    loadMore,
    retry(failed: HeldMessage) {
      if (refusedMessages.get(failed.key)) sayTo(rid, failed.messageType, failed.content)
      drop(failed)
    },
    async remove(message: HeldMessage) {
      if (!isConfirmed(message) || (await command(frameKind.deleteMessages, { messagesIds: [message.id] }))?.data)
        drop(message)
    },
    readPeer,
    toggle,
  }
}

export type SocketChat = ReturnType<typeof useSocketChat>

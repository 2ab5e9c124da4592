/** The other person in a conversation on the chat connection, and whether the user follows, mutes or blocks them. */
import { ref } from 'vue'
import { frameKind, type ChatHistory, type ChatPeer, type ChatRelation } from '@/model/chat'
import { sameId } from '@/utils/sameId'
import { requestAfterTap, relationToggle } from './frames'

export function useChatPeer(rid: string) {
  const peer = ref<ChatPeer>()
  let chatId = 0

  function takePeer({ Sender, Receiver, relation, chatWithUserId, is_mutual_following }: ChatHistory) {
    const [own, other] = sameId(Sender.UNumber, rid) ? [Receiver, Sender] : [Sender, Receiver]
    peer.value = { Sender: own, Receiver: other, senderRelation: relation, is_mutual_following }
    chatId = chatWithUserId
  }

  let pendingChanges = 0

  async function readPeer() {
    const info = await requestAfterTap<ChatPeer>(frameKind.peer, { withUserNo: rid })
    if (info?.Receiver && !pendingChanges && sameId(info.Receiver.UNumber, rid)) peer.value = info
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

  /** Shows the change before the server has answered. */
  function toggle(flag: keyof ChatRelation) {
    const relation = peer.value?.senderRelation
    const on = Boolean(relation?.[flag])
    const { name, run } = relationToggle(chatId, relation, flag, peer.value?.Receiver.Uid)
    async function change() {
      show(flag, !on)
      pendingChanges++
      const done = await run()
      pendingChanges--
      if (done) await readPeer()
      else show(flag, on)
    }
    return { name, run: change }
  }

  return { peer, chatId: () => chatId, takePeer, readPeer, toggle }
}

export type ChatPeerActions = ReturnType<typeof useChatPeer>

/** Reaching the person behind a listing or a project: by chat, with a card and a question, or by phone. */
import type { Id } from '@/model/answer'
import type { ChatMessageType } from '@/model/chat'
import type { Person } from '@/model/user'
import { dial } from '@/platform/device'
import { useStore } from '@/store'
import { ShowToast, Viflogin } from '@/utils/common'
import { chatUniImMessageToUser, sendMessage } from './chat'

/** What the chat shows as a card: "room" opens a listing, "house" a project. */
export interface PropertyCard {
  type: 'room' | 'house'
  JYLX?: string
  LRLX?: string
  name?: string
  label?: string
  price: string
  cover: string
  id: Id
}

/** False, and says why, for a guest and for the user's own account. */
export function mayChatWith(user?: Partial<Person>): boolean {
  if (!Viflogin()) return false
  const isSelf = String(user?.id) === String(useStore().user.userinfo?.id)
  if (isSelf) ShowToast('不能跟自己聊天')
  return !isSelf
}

/** One message from a page other than the chat's own. */
export function sendTo(peer: string, messageType: ChatMessageType, content: string) {
  const sender = useStore().user.userinfo?.u_number
  const chatNo = `${Date.now()}${Math.random().toString(36).slice(2, 9)}`
  const subData = { messageType, hasImage: false, content, sort: 1, sender, receiver: peer, chatNo }
  return sendMessage({ serverType: 20, Receiver: peer, subData })
}

/** Opens the conversation; the question goes first, then the card. */
export function contactPerson(
  user: Partial<Person> | undefined,
  { card, question }: { card?: PropertyCard; question?: string } = {},
): void {
  if (!mayChatWith(user)) return
  const peer = user?.u_number
  if (!peer) return ShowToast('聊天对象不存在')
  const sent = [question && sendTo(peer, 1, question), card && sendTo(peer, 7, JSON.stringify(card))]
  Promise.all(sent).catch((failure: Error) => ShowToast(failure.message))
  void chatUniImMessageToUser(peer)
}

export const callPhone = (phone?: string): void => (phone ? void dial(phone) : ShowToast('暂无可拨打电话'))

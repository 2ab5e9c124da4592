/** Ways to contact a person, such as a home's agent or an agent's customer: by chat or by phone. */
import { frameKind, messageKind, type ChatMessageType } from '@/model/chat'
import type { PropertyCard } from '@/model/chatCards'
import type { Person } from '@/model/user'
import { announce } from '@/platform/announce'
import { dial } from '@/platform/device'
import { currentPage } from '@/platform/pages'
import { useStore } from '@/store'
import { ShowToast } from '@/platform/dialogs'
import { Viflogin } from '@/store/login'
import { tabRecords } from '../tabRecords'
import { recordOn } from '../view'
import { chatUniImMessageToUser, sendMessage } from './chat'
import { newChatNo, outgoingMessage } from './frames'

export function mayChatWith(user?: Partial<Person>): boolean {
  if (!Viflogin()) return false
  const isSelf = String(user?.id) === String(useStore().user.userinfo?.id)
  if (isSelf) ShowToast('不能跟自己聊天')
  return !isSelf
}

export const sendFromOutside = (peer: string, type: ChatMessageType, content: string) =>
  sendMessage({
    serverType: frameKind.card,
    Receiver: peer,
    subData: outgoingMessage(peer, type, content, newChatNo(7)),
  })

/** The card that each person got last, as JSON. */
const lastCards = () => tabRecords.get<Record<string, string>>('lastCards') ?? {}

export function contactPerson(
  user: Partial<Person> | undefined,
  { card, question }: { card?: PropertyCard; question?: string } = {},
): void {
  if (!mayChatWith(user)) return
  const peer = user?.u_number
  if (!peer) return ShowToast('聊天对象不存在')
  const about = card && JSON.stringify(card)
  // If the person has got another home's card since, a question would seem to be about that home. So everything is then
  // sent again.
  const isStale = about && (lastCards()[peer] ?? about) !== about
  const said = recordOn<string[]>(currentPage()!, 'said', [])
  const sent: string[] = []
  if (about) tabRecords.set('lastCards', { ...lastCards(), [peer]: about })
  const say = (type: ChatMessageType, content: string, name = content) => {
    if (said.includes(peer + content) && !isStale) return
    said.push(peer + content)
    sent.push(name)
    void sendFromOutside(peer, type, content)
  }
  if (question) say(messageKind.text, question)
  if (about) say(messageKind.listing, about, card.name)
  if (question || card) announce(sent.length ? `发送：${sent.join(' ')}` : '之前已发送，没有重复发送')
  void chatUniImMessageToUser(peer, user.nickname)
}

export const callPhone = (phone?: string): void => (phone ? void dial(phone) : ShowToast('暂无可拨打电话'))

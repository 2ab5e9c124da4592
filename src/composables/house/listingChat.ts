/** Opens chats about a listing and sends the listing's card there. */
import { QUIET } from '@/api/client'
import { getInfoNotice, secondRoomOperate } from '@/api/room'
import { contactPerson } from '@/composables/chat/contact'
import { useAct } from '@/composables/action'
import { roomCard } from '@/model/chatCards'
import type { Listing, SalesRow } from '@/model/room'
import type { Person } from '@/model/user'
import { usePage } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'

const presetQuestions = {
  1: '这套房子价格有变动请提醒我',
  2: '请问这套房子具体价格是多少？',
  3: '请问这套房子在哪层楼？',
  4: '请问这套房子套内面积多大？',
  5: '请问这套房子首付和税费是多少？',
  6: '请问这套房子的更多详情？',
  7: '什么时候可以看这套房？',
  8: '请问这套房子的租金详情？',
}
export type QuestionCode = keyof typeof presetQuestions

/** What the components of the listing page pass with their `chat` event: the person to chat with and, if there is one,
 *  the first message. The message is either a preset question (`type`) or a text (`msg`). */
export interface ChatWish {
  user?: Partial<Person>
  type?: QuestionCode | null
  msg?: string
}

export function useListingChat(shown: () => { listing: Listing; sales?: SalesRow }) {
  const act = useAct()
  const { route, rawQuery, inUse } = usePage()
  const chat = ({ user, type, msg }: ChatWish) =>
    contactPerson(user, { card: roomCard(shown().listing), question: type ? presetQuestions[type] : msg })
  return {
    chat,

    /** Subscribes the user to price changes. */
    async toInfoNotice() {
      const { listing, sales } = shown()
      const told = await act(
        () => getInfoNotice({ message: '变价提醒订阅成功', path: `/${route}?${rawQuery}`, id: sales?.id ?? '' }),
        { of: listing.uuid, busy: '', done: '订阅通知成功' },
      )
      if (told !== undefined && inUse()) chat({ user: listing.user, type: 1 })
    },

    /** Tells the agency about the chat. */
    uploadDatum: (type: 'zixun') =>
      secondRoomOperate({ id: shown().listing.uuid, type }, QUIET).catch(() => ShowToast('数据有误')),
  }
}

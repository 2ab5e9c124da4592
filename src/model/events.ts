/** The events on `bus`, with what they carry. */
import type { Contact } from '@/platform/contacts'
import type { PageInstance } from '@/platform/pages'
import type { Banner, PushPayload } from '@/platform/push'
import type { Id } from './answer'
import type { ChatMessage, Conversation, SendStatus } from './chat'
import type { CircleArticle, CircleLabel } from './circle'
import type { Poll } from './news'
import type { Consultant } from './project'
import type { PropertyBar } from './property'

type PayResult = { msg: boolean }

declare module '../platform/bus' {
  interface AppEvents {
    // the session
    sessionChange(): void
    sessionLapsed(): void
    identityChange(): void
    datasUpdate(): void
    changeIdent(payload: { id: Id; item: unknown }): void
    changeIdent2(payload: object): void
    mechanismChangeStatus(payload: object): void
    infoFormShow(payload: { data: boolean }): void
    showMechanismEdit(payload: { data: boolean }): void
    // the app
    loadInput(): void
    socketRefused(): void
    platformPush(payload: PushPayload): void
    platformPushClick(payload: PushPayload): void
    platformNotice(payload: Banner): void
    // payments
    payWalletChange(answer?: { data?: unknown; keypad?: PageInstance }): void
    'data-pay'(payload: PayResult): void
    closepage(): void
    paySuccessCallback(receipt?: object): void
    'invoiceList-reloadList'(): void
    // chats
    getChatList(payload: Conversation[]): void
    chatNewMsg(payload: ChatMessage): void
    sendChatMsgStatus(payload: SendStatus): void
    deleteChatMsg(payload: { messagesIds?: Id[] }): void
    editChatMsg(payload: { messageId: Id; content: string }): void
    clearChatMsg(payload: { data?: boolean; chatWithUserId?: number; messageId?: Id }): void
    chatUserMsg(payload: unknown): void
    operation(payload: unknown): void
    sendChatUserInfo(payload: unknown): void
    deleteChatUser(payload: unknown): void
    chatLongPress(payload: { name: string; operaType: number }[]): void
    // published items
    followSuccess(payload: { uid?: Id }): void
    followCancel(payload: { uid?: Id }): void
    itemChange(payload: { uuid: string; like?: boolean; collect?: boolean; comments?: number }): void
    itemsDropped(payload: { author?: Id; uuid?: string }): void
    commentClick(payload: { uuid: string; commentId: Id; liked: boolean; count: number }): void
    voted(payload: Pick<Poll, 'id' | 'option' | 'is_vote'>): void
    homePageShare(payload: object): void
    circlePostMarked(id: Id, marked: Partial<CircleArticle>): void
    getCircleArticleLabel(payload: { label: CircleLabel }): void
    // listings
    consultantLiked(payload: Pick<Consultant, 'id' | 'is_like'>): void
    propertyMarked(payload: Pick<PropertyBar, 'type' | 'id'> & Partial<PropertyBar>): void
    search(payload: string): void
    'mateList-search'(payload: string): void
    'update-zIndex'(payload: number): void
    getPhone(payload: Contact): void
  }
}

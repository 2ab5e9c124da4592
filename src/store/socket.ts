/** The chat connection: kept alive, and reopened after a loss. */
import { defineStore } from 'pinia'
import { markRaw } from 'vue'
import type { Id } from '@/model/answer'
import { frameKind, type Conversation, type OutgoingMessage, type SendStatus } from '@/model/chat'
import { bus, type AppEvents } from '@/platform/bus'
import { connectSocket } from '@/platform/network'
import { currentPage } from '@/platform/pages'
import { settings } from '@/settings'
import { ShowToast } from '@/platform/dialogs'
import { notify } from '@/platform/push'
import { asRecord, fromJson, textOf } from '@/utils/untrustedRecord'
import { sameId } from '@/utils/sameId'
import { useStore } from '.'
import { connectingSession } from './session'
import { unsentList } from './unsent'

export interface ChatFrame {
  serverType: number
  receiver?: string
  /** Some frames spell the field with a capital. */
  Receiver?: string
  subData: unknown
}

/** The server has refused a frame, and a toast has told the user why. */
export class ChatRefusal extends Error {}

export const CHAT_OFFLINE = '聊天未连接，请稍后再试'
/** How long to wait for an answer, in ms, before the connection counts as dead. */
const PATIENCE = 15_000

/** What an incoming frame leads to: a global event, a reload of the conversation list (`list`), or both. */
const frames: Record<number, { event?: keyof AppEvents; list?: boolean }> = {
  [frameKind.message]: { event: 'chatNewMsg', list: true },
  [frameKind.list]: { event: 'getChatList' },
  [frameKind.history]: { event: 'chatUserMsg' },
  [frameKind.relation]: { event: 'operation', list: true },
  [frameKind.pin]: { list: true },
  [frameKind.unpin]: { list: true },
  [frameKind.status]: { event: 'sendChatMsgStatus', list: true },
  [frameKind.peer]: { event: 'sendChatUserInfo' },
  [frameKind.deleteMessages]: { event: 'deleteChatMsg' },
  [frameKind.readAll]: { event: 'clearChatMsg' },
  [frameKind.deleteChat]: { event: 'deleteChatUser', list: true },
  [frameKind.card]: { event: 'chatNewMsg', list: true },
  [frameKind.edit]: { event: 'editChatMsg' },
}

export const isMessage = ({ serverType }: ChatFrame) =>
  serverType === frameKind.message || serverType === frameKind.card
const isWriting = (frame: ChatFrame) => isMessage(frame) || frame.serverType === frameKind.edit
/** True for frames that a back end may leave unanswered: cards and edits, if `settings.extensions` is off. */
const isSilent = (frame: ChatFrame) =>
  !settings.extensions && isWriting(frame) && frame.serverType !== frameKind.message

/** Whether `reply` answers `request`. Frames carry no request number, so their kinds and ids are compared. */
function answers(reply: ChatFrame, request: ChatFrame): boolean {
  const same = (name: string) => textOf(asRecord(reply.subData), name) === textOf(asRecord(request.subData), name)
  if (isMessage(request)) return reply.serverType === frameKind.status && same('chatNo')
  return reply.serverType === request.serverType && (reply.serverType !== frameKind.edit || same('messageId'))
}

/** A refusal may arrive while another chat is open. */
function worded(reason: string, request?: ChatFrame): string {
  const { route, query } = currentPage() ?? {}
  const { receiver, withUserNo } = asRecord(request?.subData)
  const peer = receiver ?? withUserNo
  const isOther = peer !== undefined && route?.includes('/chat/') && !sameId(query?.rid, peer)
  return isOther ? `另一个聊天：${reason}` : reason
}

interface Request {
  frame: ChatFrame
  resolve(subData: unknown): void
  reject(failure: Error): void
}

const keptFrames = unsentList<ChatFrame>('frames', (frame) => JSON.stringify(frame))
/** Messages that the user can send again: refused ones, and without `settings.extensions` also those that the server
 *  hasn't confirmed. */
export const retriableMessages = unsentList<OutgoingMessage>('refused', ({ chatNo }) => chatNo)

/** Tells the user about an unconfirmed message if its chat isn't open. Invitations, for example, are sent from other
 *  pages. */
function tellUnconfirmed({ chatNo, receiver }: OutgoingMessage) {
  // After a logout, the message still belongs to the previous user and is missing here.
  if (!retriableMessages.get(chatNo) || sameId(currentPage()?.query?.rid, receiver)) return
  const path = `/pages/chat/chat?rid=${receiver}`
  notify({ title: '消息可能没有发出', content: '点击查看，如未发出可重新发送', payload: { path } })
}

/** The id of the last message that the user has read in each chat. Without `settings.extensions` the server can't mark
 *  a single chat as read, so the app itself sets the chat's unread count to 0. */
const seen = new Map<number, Id>()
function isSeen({ id, last_message: last }: Conversation): boolean {
  const read = seen.get(id)
  if (read === undefined) return false
  return sameId(last?.id, read) || Number(last?.id) <= Number(read) || sameId(last?.sender, ownChatNumber())
}

/** Whether anything has arrived since the last heartbeat. */
let heard = true

export const useSocket = defineStore('socket', {
  state: () => ({
    chatSocketTask: undefined as WebSocket | undefined,
    chatSocketStatus: false,
    chatHeartMsg: { serverType: frameKind.heartbeat, subData: 'ping' } as ChatFrame,
    chatHeartTime: 30000,
    chatHeartTimer: undefined as ReturnType<typeof setInterval> | undefined,
    /** The requests that wait for an answer on this connection, oldest first. An error frame doesn't tell which request
     *  has failed, so the app takes it for the answer to the oldest one. */
    requests: markRaw([] as Request[]),
    /** New and edited chat messages that the server hasn't confirmed. They are sent again after each reconnect. Without
     *  `settings.extensions` only edits are. */
    outbox: keptFrames.all(),
  }),
  actions: {
    websocketInit() {
      const token = connectingSession()?.token
      if (!token || this.chatSocketTask) return
      const task = markRaw(connectSocket(`${settings.chatSocketUrl}?token=${token}`))
      this.chatSocketTask = task
      const whileCurrent =
        <E>(hear: (event: E) => void) =>
        (event: E) =>
          this.chatSocketTask === task && hear(event)
      task.onopen = whileCurrent(() => this.websocketOnOpen())
      task.onmessage = whileCurrent(({ data }) => this.websocketOnMessage(String(data)))
      task.onclose = task.onerror = whileCurrent(() => this.websocketClose())
      // Opening takes longer than an answer.
      setTimeout(
        whileCurrent(() => this.chatSocketStatus || this.websocketClose()),
        2 * PATIENCE,
      )
    },
    websocketOnOpen() {
      this.chatSocketStatus = true
      heard = true
      this.chatHeartTimer = setInterval(() => {
        // If nothing has arrived since the last heartbeat, the connection may be dead. The server always answers
        // `getChatList`. If no answer comes, `ask` closes the connection.
        if (!heard) this.getChatList().catch(() => {})
        heard = false
        this.chatSocketTask?.send(JSON.stringify(this.chatHeartMsg))
      }, this.chatHeartTime)
      for (const frame of this.outbox) void this.sendKept(frame)
    },
    /** Closes the connection. If the user is logged in, the app makes a new one within two seconds. */
    websocketClose() {
      const task = this.chatSocketTask
      if (!task) return
      this.chatSocketTask = undefined
      this.chatSocketStatus = false
      clearInterval(this.chatHeartTimer)
      task.close()
      for (const request of this.requests.splice(0)) request.reject(new Error(CHAT_OFFLINE))
      setTimeout(() => this.websocketInit(), 2000)
    },
    /** Sends a frame and resolves with the `subData` of the server's answer. Rejects if the server answers with an
     *  error frame, or if the connection is missing or breaks. */
    ask<T>(frame: ChatFrame): Promise<T> {
      const task = this.chatSocketTask
      if (task?.readyState !== WebSocket.OPEN) return Promise.reject(new Error(CHAT_OFFLINE))
      const timer = setTimeout(() => this.websocketClose(), PATIENCE)
      const answer = new Promise<T>((resolve, reject) => {
        this.requests.push({ frame, resolve, reject })
        task.send(JSON.stringify(frame))
      }).finally(() => clearTimeout(timer))
      // The answer to `getChatList` shows that the server has received the silent frame before it.
      if (isSilent(frame)) this.getChatList().catch(() => {})
      return answer
    },
    /** Messages and edits wait for a connection. Any other frame fails without one. */
    async websocketSend(frame: ChatFrame) {
      if (!isWriting(frame)) return void (await this.ask(frame))
      this.websocketInit()
      keptFrames.put(frame)
      this.outbox.push(markRaw(frame))
      void this.sendKept(frame)
    },
    /** Sends a stored frame without waiting for the answers to earlier frames: on a slow line the user may close the
     *  app before these answers come. */
    async sendKept(frame: ChatFrame) {
      if (this.chatSocketTask?.readyState !== WebSocket.OPEN) return
      const text = JSON.stringify(frame)
      const forget = () => {
        this.outbox = this.outbox.filter((one) => JSON.stringify(one) !== text)
        keptFrames.remove(text)
      }
      const message = isMessage(frame) ? (frame.subData as OutgoingMessage) : undefined
      // Without extensions, the back end may store a repeated message twice. So the app sends it only once.
      const isRepeatable = settings.extensions || !message
      if (!isRepeatable) {
        // All tabs share `keptFrames`: if the message is missing there, another tab has sent it.
        if (!keptFrames.get(text)) return forget()
        keptFrames.remove(text)
        retriableMessages.put(message)
      }
      const outcome = await this.ask<Partial<SendStatus> | undefined>(frame).then(
        (status) => (status?.IsSendSuccess === false ? 'refused' : 'sent'),
        (failure) => (failure instanceof ChatRefusal ? 'refused' : 'lost'),
      )
      if (outcome === 'lost' && isRepeatable) return
      forget()
      if (!message) return
      const { chatNo } = message
      // All tabs share `keptFrames`, so another tab may have sent this message before and got a refusal. The user needn't
      // retry it now.
      if (outcome === 'sent') return retriableMessages.remove(chatNo)
      if (outcome === 'refused') retriableMessages.put(message)
      else tellUnconfirmed(message)
      // Offers the message again in its chat. A status frame does the same, but a back end may send only an error frame,
      // and after a lost connection there is neither.
      bus.emit('sendChatMsgStatus', { chatNo, IsSendSuccess: false, messageId: '' } satisfies SendStatus)
    },
    markRead(chatWithUserId: number, messageId: Id) {
      const subData = { chatWithUserId, messageId }
      if (settings.extensions)
        return void this.ask({ serverType: frameKind.readAll, Receiver: ownChatNumber(), subData }).catch(() => {})
      seen.set(chatWithUserId, messageId)
      this.getChatList().catch(() => {})
    },
    getChatList() {
      return this.websocketSend({ serverType: frameKind.list, receiver: ownChatNumber(), subData: {} })
    },
    websocketOnMessage(text: string) {
      heard = true
      const { serverType, subData, content } = asRecord(fromJson(text))
      if (typeof serverType !== 'number') return
      if (serverType === frameKind.error) {
        const reason = textOf(asRecord(content), 'error')
        const request = this.requests.shift()
        request?.reject(new ChatRefusal(reason))
        return ShowToast(worded(reason, request?.frame))
      }
      const at = this.requests.findIndex(({ frame }) => answers({ serverType, subData }, frame))
      const before = this.requests.splice(0, at + 1)
      before.pop()?.resolve(subData)
      // The server has received the silent frames before this request.
      for (const { frame, resolve } of before) if (isSilent(frame)) resolve(undefined)
      this.requests.unshift(...before.filter(({ frame }) => !isSilent(frame)))
      const effect = frames[serverType]
      if (serverType === frameKind.list && Array.isArray(subData))
        for (const chat of subData as Conversation[]) if (isSeen(chat)) chat.unread_count = 0
      if (effect?.event) bus.emit(effect.event, subData as never)
      if (effect?.list) this.getChatList().catch(() => {})
    },
  },
})

export const ownChatNumber = (): string => String(useStore().user.userinfo?.u_number ?? '')

// After a change of network the connection may be dead without a close event. If no answer comes, `ask` renews it.
globalThis.addEventListener?.('online', () => {
  useSocket()
    .getChatList()
    .catch(() => {})
})

// One user's unsent messages are never sent in the next user's name.
bus.on('sessionChange', () => {
  seen.clear()
  useSocket().outbox = keptFrames.all()
  useSocket().websocketClose()
  useSocket().websocketInit()
})

/** The chat connection: one at a time, kept alive, reopened after a loss for as long as a token is stored. */
import { defineStore } from 'pinia'
import { markRaw } from 'vue'
import type { Id } from '@/model/answer'
import { frameKind, type Conversation, type OutgoingMessage, type SendStatus } from '@/model/chat'
import { bus } from '@/platform/bus'
import { connectSocket } from '@/platform/network'
import { currentPage } from '@/platform/pages'
import { settings } from '@/settings'
import { ShowToast } from '@/platform/dialogs'
import { asRecord, fromJson, textOf } from '@/utils/untrustedRecord'
import { sameId } from '@/utils/sameId'
import { useStore } from '.'
import { connectingSession } from './session'
import { unsentList } from './unsent'

export interface ChatFrame {
  serverType: number
  receiver?: string
  /** The card senders write it so. */
  Receiver?: string
  subData: unknown
}

/** The server said no, and the user has read why. */
export class ChatRefusal extends Error {}

export const OFFLINE = '聊天未连接'
/** A dead line raises no close event: only the missing answer tells. A slow one takes five seconds each way. */
const PATIENCE = 15_000

/** The global event that a frame becomes, and whether the conversation list is asked for anew. */
const frames: Record<number, { event?: string; list?: boolean }> = {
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
/** These are kept until the server has them. */
const isWriting = (frame: ChatFrame) => isMessage(frame) || frame.serverType === frameKind.edit
/** Another back end may answer no card and no edit. */
const isSilent = (frame: ChatFrame) =>
  !settings.extensions && isWriting(frame) && frame.serverType !== frameKind.message

/** Frames carry no request number: a status names its `chatNo`, an edit its message, all others only their kind. */
function answers(reply: ChatFrame, request: ChatFrame): boolean {
  const same = (name: string) => textOf(asRecord(reply.subData), name) === textOf(asRecord(request.subData), name)
  if (isMessage(request)) return reply.serverType === frameKind.status && same('chatNo')
  return reply.serverType === request.serverType && (reply.serverType !== frameKind.edit || same('messageId'))
}

/** A refusal may come when its reader writes to somebody else, who would be taken for the one who refuses. */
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
/** They wait for their writer's retry, also when the refusal came while their chat was closed. */
export const refusedMessages = unsentList<OutgoingMessage>('refused', ({ chatNo }) => chatNo)

function markRefused(message: OutgoingMessage) {
  refusedMessages.put(message)
  // A server that broke sends no status of its own.
  bus.emit('sendChatMsgStatus', { chatNo: message.chatNo, IsSendSuccess: false, messageId: '' } satisfies SendStatus)
}

/** The last message that was read in each chat, for a back end that hears nothing of it. */
const seen = new Map<number, number>()
const isSeen = ({ id, last_message: last }: Conversation) =>
  seen.has(id) && (Number(last?.id) <= seen.get(id)! || sameId(last?.sender, ownNumber()))

/** Something has come since the last heartbeat. */
let heard = true

export const useSocket = defineStore('socket', {
  state: () => ({
    chatSocketTask: undefined as WebSocket | undefined,
    chatSocketStatus: false,
    chatHeartMsg: { serverType: frameKind.heartbeat, subData: 'ping' } as ChatFrame,
    chatHeartTime: 30000,
    chatHeartTimer: undefined as ReturnType<typeof setInterval> | undefined,
    /** What waits for an answer on this connection, oldest first: the server answers in order. */
    requests: markRaw([] as Request[]),
    /** Messages and edits until they are answered or refused, in their order. With a back end that doesn't know repeats:
     *  until they have left. */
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
      // Begun on a dead line it never opens. On a slow one that takes two exchanges.
      setTimeout(
        whileCurrent(() => this.chatSocketStatus || this.websocketClose()),
        2 * PATIENCE,
      )
    },
    websocketOnOpen() {
      this.chatSocketStatus = true
      heard = true
      this.chatHeartTimer = setInterval(() => {
        // Whoever only waits for a message makes no request that would find the line dead. This one is always answered.
        if (!heard) this.getChatList().catch(() => {})
        heard = false
        this.chatSocketTask?.send(JSON.stringify(this.chatHeartMsg))
      }, this.chatHeartTime)
      for (const frame of this.outbox) void this.sendKept(frame)
    },
    /** Gives the connection up; the next one carries the token stored by that time. */
    websocketClose() {
      const task = this.chatSocketTask
      if (!task) return
      this.chatSocketTask = undefined
      this.chatSocketStatus = false
      clearInterval(this.chatHeartTimer)
      task.close()
      for (const request of this.requests.splice(0)) request.reject(new Error(OFFLINE))
      setTimeout(() => this.websocketInit(), 2000)
    },
    /** Settles with the answer's `subData`; fails on a refusal and without a connection. That another back end gives no
     *  status for a message is no sign of a dead line. */
    ask<T>(frame: ChatFrame): Promise<T> {
      const task = this.chatSocketTask
      if (task?.readyState !== WebSocket.OPEN) return Promise.reject(new Error(OFFLINE))
      const isAnswered = settings.extensions || !isWriting(frame)
      const timer = isAnswered ? setTimeout(() => this.websocketClose(), PATIENCE) : undefined
      return new Promise<T>((resolve, reject) => {
        this.requests.push({ frame, resolve, reject })
        task.send(JSON.stringify(frame))
      }).finally(() => clearTimeout(timer))
    },
    /** Messages and edits are kept until the server has them; all other frames need a connection now. */
    async websocketSend(frame: ChatFrame) {
      if (!isWriting(frame)) return void (await this.ask(frame))
      this.websocketInit()
      keptFrames.put(frame)
      this.outbox.push(markRaw(frame))
      void this.sendKept(frame)
    },
    /** It waits for no answer to those before it: on a slow line its writer has put the phone away by then. The server
     *  takes them in their order, and each once. */
    async sendKept(frame: ChatFrame) {
      const text = JSON.stringify(frame)
      const forget = () => {
        this.outbox = this.outbox.filter((one) => JSON.stringify(one) !== text)
        keptFrames.remove(text)
      }
      if (!settings.extensions && this.chatSocketTask?.readyState === WebSocket.OPEN) {
        // Another tab may have kept it, too.
        const isUnsent = keptFrames.get(text)
        forget()
        if (!isUnsent) return
      }
      try {
        const status = await this.ask<Partial<SendStatus> | undefined>(frame)
        if (isMessage(frame) && status?.IsSendSuccess === false) markRefused(frame.subData as OutgoingMessage)
        // Another tab may have tried, too, while there was a block.
        else if (isMessage(frame)) refusedMessages.remove(textOf(asRecord(frame.subData), 'chatNo'))
      } catch (failure) {
        if (!(failure instanceof ChatRefusal)) return
        if (isMessage(frame)) markRefused(frame.subData as OutgoingMessage)
      }
      forget()
    },
    /** An open chat has shown its messages up to this one. To another back end the frame means all chats. */
    markRead(chatWithUserId: number, messageId: Id) {
      const subData = { chatWithUserId, messageId }
      if (settings.extensions)
        return void this.ask({ serverType: frameKind.readAll, Receiver: ownNumber(), subData }).catch(() => {})
      seen.set(chatWithUserId, Number(messageId))
      this.getChatList().catch(() => {})
    },
    getChatList() {
      return this.websocketSend({ serverType: frameKind.list, receiver: ownNumber(), subData: {} })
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
      this.requests.unshift(...before.filter(({ frame }) => !isSilent(frame)))
      const known = frames[serverType]
      if (serverType === frameKind.list && Array.isArray(subData))
        for (const chat of subData as Conversation[]) if (isSeen(chat)) chat.unread_count = 0
      if (known?.event) bus.emit(known.event, subData)
      if (known?.list) this.getChatList().catch(() => {})
    },
  },
})

/** The chat number of whoever is logged in. */
export const ownNumber = (): string => String(useStore().user.userinfo?.u_number ?? '')

// What one user wrote is never sent in the next one's name.
bus.on('sessionChange', () => {
  seen.clear()
  useSocket().outbox = keptFrames.all()
  useSocket().websocketClose()
  useSocket().websocketInit()
})

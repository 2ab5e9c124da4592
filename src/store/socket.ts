/** The chat connection: one at a time, kept alive, reopened after a loss for as long as a token is stored. */
import { defineStore } from 'pinia'
import { markRaw } from 'vue'
import { bus } from '@/platform/bus'
import { toast } from '@/platform/dialogs'
import { connectSocket } from '@/platform/network'
import { settings } from '@/settings'
import { useStore } from '.'
import { storedSession } from './session'

export interface ChatFrame {
  serverType: number
  receiver?: string
  /** The card senders write it so. */
  Receiver?: string
  subData: unknown
}

/** The global event that a frame becomes, and whether the conversation list is asked for anew. */
const frames: Record<number, { event?: string; list?: boolean }> = {
  0: { event: 'chatNewMsg', list: true },
  1: { event: 'getChatList' },
  2: { event: 'chatUserMsg' },
  3: { event: 'operation', list: true },
  6: { list: true },
  7: { list: true },
  14: { event: 'sendChatMsgStatus', list: true },
  15: { event: 'sendChatUserInfo' },
  17: { event: 'deleteChatMsg' },
  18: { event: 'clearChatMsg' },
  19: { event: 'deleteChatUser' },
  20: { event: 'chatNewMsg', list: true },
  21: { event: 'editChatMsg' },
}

const address = () => settings.chatSocketUrl || `${location.origin.replace(/^http/, 'ws')}/connect`

export const useSocket = defineStore('socket', {
  state: () => ({
    chatSocketTask: undefined as WebSocket | undefined,
    chatSocketStatus: false,
    chatHeartMsg: { serverType: 1001, subData: 'ping' } as ChatFrame,
    chatHeartTime: 30000,
    chatHeartTimer: undefined as ReturnType<typeof setInterval> | undefined,
  }),
  actions: {
    websocketInit() {
      const token = storedSession()?.token
      if (!token || this.chatSocketTask) return
      const task = markRaw(connectSocket(`${address()}?token=${token}`))
      this.chatSocketTask = task
      let lost = false
      // An error and the close after it are one loss.
      const loss = () => {
        if (!lost) this.websocketOnClose(task)
        lost = true
      }
      task.onopen = () => this.websocketOnOpen()
      task.onmessage = ({ data }) => this.websocketOnMessage(String(data))
      task.onclose = loss
      task.onerror = loss
    },
    websocketOnOpen() {
      this.chatSocketStatus = true
      clearInterval(this.chatHeartTimer)
      this.chatHeartTimer = setInterval(
        () => void this.websocketSend(this.chatHeartMsg).catch(() => {}),
        this.chatHeartTime,
      )
    },
    websocketOnClose(task: WebSocket) {
      this.chatSocketStatus = false
      clearInterval(this.chatHeartTimer)
      setTimeout(() => {
        if (this.chatSocketTask === task) this.chatSocketTask = undefined
        this.websocketInit()
      }, 2000)
    },
    /** The close event then reconnects with the token stored by that time. */
    websocketClose() {
      this.chatSocketTask?.close()
      this.chatSocketTask = undefined
    },
    async websocketSend(frame: ChatFrame) {
      if (this.chatSocketTask?.readyState !== WebSocket.OPEN) throw new Error('聊天未连接')
      this.chatSocketTask.send(JSON.stringify(frame))
    },
    getChatList() {
      return this.websocketSend({ serverType: 1, receiver: useStore().user.userinfo?.u_number, subData: {} })
    },
    websocketOnMessage(text: string) {
      const frame = readFrame(text)
      if (!frame) return
      if (frame.serverType === 1000) {
        void toast({ title: frame.content?.error ?? '', icon: 'none' })
        return
      }
      if (typeof frame.serverType !== 'number') return
      const known = frames[frame.serverType]
      if (known?.event) bus.emit(known.event, frame.subData)
      if (known?.list) this.getChatList().catch(() => {})
    },
  },
})

function readFrame(text: string): (ChatFrame & { content?: { error?: string } }) | undefined {
  try {
    const frame: unknown = JSON.parse(text)
    return frame && typeof frame === 'object' ? (frame as ChatFrame) : undefined
  } catch {
    return undefined
  }
}

/** One open conversation of the IM cloud, private or of a group. */
import { computed, ref, shallowRef } from 'vue'
import { clientConfirmCooperate, roomConfirmCooperate } from '@/api/broker'
import type { PlatformError } from '@/platform/failure'
import { noticeOf, type SentType } from '@/model/imNotice'
import type { ImMessage, ImPayload, ImTarget } from '@/platform/im/records'
import { currentPage, onHide, onShow, usePage } from '@/platform/pages'
import { imIdentityOf, setImIdentity, storedImIdentity, storedSession } from '@/store/session'
import { asRecord, textOf } from '@/utils/untrustedRecord'
import type { LoadingState } from '../load'
import { accepted, useAct } from '../action'
import { im } from './cloud'

const isSending = ({ status }: ImMessage) => status === 'sending'

export function useHostedChat(target: ImTarget) {
  const act = useAct()
  const userinfo = storedSession()?.userinfo
  if (userinfo && !storedImIdentity()) setImIdentity(imIdentityOf(userinfo))
  const own = storedImIdentity()
  const isOwn = ({ senderId }: ImMessage) => senderId === String(own?.uuid)

  const held = shallowRef<ImMessage[]>([])
  const state = ref<LoadingState>('loading')
  const allHistoryLoaded = ref(false)
  let oldest: number | undefined
  let shown = currentPage() === usePage()

  function take(records: ImMessage[]) {
    held.value = [...new Set([...held.value, ...records.filter((record) => im.belongsTo(record, target))])]
  }

  const messages = computed(() =>
    held.value
      .filter((record) => target.scene === 'group' || record.type !== 'invit' || !isOwn(record))
      .sort((a, b) => Number(isSending(a)) - Number(isSending(b)) || a.timestamp - b.timestamp),
  )

  /** `im.markRead` also marks all older messages, so it isn't called before the history shows. */
  function markRead() {
    const last = messages.value.findLast(({ status }) => status === 'success')
    if (shown && state.value === 'shown' && last) im.markRead(target, last).catch(() => {})
  }

  let reading = false
  async function loadHistoryMessage() {
    if (reading) return
    reading = true
    if (state.value === 'failed') state.value = 'loading'
    try {
      const page = await im.history(target, oldest)
      if (!page.length) allHistoryLoaded.value = true
      oldest = page[0]?.timestamp ?? oldest
      take(page)
      state.value = 'shown'
      markRead()
    } catch (failure) {
      if (state.value !== 'shown') state.value = (failure as PlatformError).code === 404 ? 'empty' : 'failed'
    }
    reading = false
  }

  im.on('message', (record) => {
    if (!im.belongsTo(record, target)) return
    take([record])
    if (!isOwn(record)) markRead()
  })
  im.on('deleted', (records) => (held.value = held.value.filter((record) => !records.includes(record))))
  im.on('connected', () => (state.value === 'failed' ? void loadHistoryMessage() : markRead()))
  onHide(() => (shown = false))
  onShow(() => {
    shown = true
    markRead()
  })
  take(im.unsent())
  void loadHistoryMessage()

  function send(type: SentType, payload: ImPayload) {
    im.send(im.create(target, type, payload, { notification: noticeOf(own?.name ?? '', type, payload.text) }))
  }

  const remove = (chosen: ImMessage[]) => accepted(() => im.delete(chosen))

  /** Accepts the cooperation that a chat card offers, tells the inviter, and deletes the card for this user. */
  async function invitConfirm(card: ImMessage) {
    const { room, user } = card.payload
    const invite = textOf(card.payload, 'invite')
    const confirm = () => (room ? roomConfirmCooperate({ invite }) : clientConfirmCooperate({ uuid: invite, invite }))
    const accept = async () => {
      if (!(await accepted(confirm))) return
      const inviter: ImTarget = { scene: 'private', id: textOf(asRecord(user), 'id') }
      // The fixed id makes the notice idempotent: if the user accepts on two phones at once, the cloud takes only one.
      const messageId = `accepted ${card.messageId}`
      if (!im.has(messageId))
        im.send(im.create(inviter, 'notice', room ? { room, invite } : card.payload, { messageId }))
      await remove([card])
    }
    await act(accept, { of: card.messageId, busy: '提交中' })
  }

  return { own, isOwn, messages, state, allHistoryLoaded, loadHistoryMessage, send, remove, invitConfirm }
}

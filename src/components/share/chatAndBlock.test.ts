// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest'
import { sendThrough } from '@/api/endpoint'
import { chatUniImMessageToUser } from '@/composables/chat/chat'
import { bus } from '@/platform/bus'
import { openDialogs } from '@/platform/dialogs'
import { push, setPageTable } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { blockAuthor, blockUser, chatUnlessBlocked, shieldItem } from './chatAndBlock'

vi.mock('@/composables/chat/chat', () => ({ chatUniImMessageToUser: vi.fn() }))
setPageTable([{ path: 'article', meta: {}, window: {}, load: async () => ({}) }])

beforeEach(async () => {
  storage.set('user', { token: 't', userinfo: { id: 1 } })
  await push('/article' as '/pages/topic/topic')
})

const confirmed = async (asking: Promise<unknown>) => {
  await vi.waitFor(() => expect(openDialogs.modals).toHaveLength(1))
  openDialogs.modals[0]!.settle({ confirm: true, cancel: false })
  await asking
}
it.each([
  ['hidden item', () => shieldItem('a', 4), '屏蔽成功', 0],
  ['blocked author', () => confirmed(blockAuthor('a')), '可在“我的-设置-隐私设置”中解除', 1],
  ['blocked user', () => confirmed(blockUser(7)), '可在“我的-设置-隐私设置”中解除', 1],
])('a %s is reported as done only if the server agrees', async (_, act, done, gone) => {
  const dropped = vi.fn()
  bus.on('itemsDropped', dropped)
  sendThrough(() => Promise.reject({ message: '操作太频繁' }))
  await act()
  expect(openDialogs.toast?.title).not.toBe(done)
  expect(dropped).not.toHaveBeenCalled()
  sendThrough(async () => ({ block_uid: 7 }))
  await act()
  expect(openDialogs.toast?.title).toBe(done)
  expect(dropped).toHaveBeenCalledTimes(gone)
  bus.off('itemsDropped', dropped)
})

it('opens no chat if one of the two people has blocked the other', async () => {
  const writer = { id: 7, u_number: '0700', nickname: '李牧远' }
  sendThrough(async () => ({ data: { id: 1 } }))
  expect(await chatUnlessBlocked(writer)).toBe(false)
  expect(chatUniImMessageToUser).not.toHaveBeenCalled()
  sendThrough(async () => ({ data: false }))
  expect(await chatUnlessBlocked(writer)).toBe(true)
  expect(chatUniImMessageToUser).toHaveBeenCalledWith('0700', '李牧远')
})

import { expect, it, vi } from 'vitest'
import { bus } from '@/platform/bus'
import { useStore } from '@/store'
import { useChatMessages } from './chatMessages'

it('takes new messages of its own chat only', () => {
  useStore().user.userinfo = { u_number: '66' } as never
  const heard = vi.fn()
  const { messages } = useChatMessages('77', heard)
  const message = { messageType: 1, timestamp: '2026-03-05 10:00:00', content: '在吗' } as const
  for (const [id, sender, receiver] of [
    [1, '88', '66'],
    [2, '77', '66'],
    [3, '66', '77'],
    [4, '66', '88'],
  ] as const)
    bus.emit('chatNewMsg', { ...message, id, sender, receiver, chatNo: `${id}` })
  expect(messages.value.map(({ id }) => id)).toEqual([2, 3])
  expect(heard).toHaveBeenCalledTimes(1)
})

import { expect, it, vi } from 'vitest'
import { followingText, frameKind, type ChatHistory } from '@/model/chat'
import { ChatRefusal, useSocket } from '@/store/socket'
import { useChatPeer } from './chatPeer'

it.each([
  ['isBlocked', '拉黑', 0],
  ['IsMute', '屏蔽', 2],
  ['isFollowing', '关注', 4],
] as const)('shows the change of %s at once, and takes it back if the server refuses', async (flag, word, action) => {
  const [own, other] = [
    { Uid: 1, UNumber: '66', Nickname: '我', Avatar: '' },
    { Uid: 2, UNumber: '77', Nickname: '对方', Avatar: '' },
  ]
  const relation = { isBlocked: false, IsMute: false, isFollowing: false }
  const { peer, takePeer, toggle } = useChatPeer('77')
  takePeer({ Sender: other, Receiver: own, relation, chatWithUserId: 5, is_mutual_following: 2 } as ChatHistory)
  expect(peer.value!.Receiver).toEqual(other)

  const ask = vi.spyOn(useSocket(), 'ask').mockRejectedValueOnce(new ChatRefusal('拒绝'))
  expect(toggle(flag).name).toBe(word)
  const changing = toggle(flag).run()
  expect(toggle(flag).name).toBe(`取消${word}`)
  expect(followingText(peer.value!.is_mutual_following)).toBe(flag === 'isFollowing' ? '相互关注' : '回关')
  await changing
  expect(ask.mock.lastCall![0]).toMatchObject({
    serverType: frameKind.relation,
    subData: { chatWithUserId: 5, action },
  })
  expect([peer.value!.senderRelation, peer.value!.is_mutual_following]).toEqual([relation, 2])

  ask.mockResolvedValue({ data: true })
  await toggle(flag).run()
  expect(toggle(flag).name).toBe(`取消${word}`)
  ask.mockClear()
  await toggle(flag).run()
  expect(ask.mock.calls[0]![0]).toMatchObject({ subData: { chatWithUserId: 5, action: action + 1 } })
  expect(peer.value!.senderRelation).toEqual(relation)
})

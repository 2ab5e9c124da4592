import { expect, it } from 'vitest'
import type { ChatMessage } from '@/model/chat'
import { mergeRecords, withoutDeleted } from './heldMessages'

const base = { messageType: 1, timestamp: '2026-03-05 10:00:00' } as const
const peer = (id: number): ChatMessage => ({ ...base, id, sender: '2', receiver: '1', content: `p${id}`, chatNo: 'a' })
const own = (chatNo: string, id: number | '', isSendSuccess?: 'sending' | boolean): ChatMessage => ({
  ...peer(0),
  id,
  sender: '1',
  chatNo,
  content: chatNo,
  isSendSuccess,
})
const sending = (chatNo: string) => own(chatNo, '', 'sending')

it.each([
  ['overlapping pages', [peer(10), peer(11), peer(9), peer(10)], 'p9 p10 p11'],
  ['a gap that is filled later', [peer(1), peer(4), peer(2), peer(3)], 'p1 p2 p3 p4'],
  ['what still waits stays last', [sending('a'), sending('b'), peer(5), own('a', 6, true)], 'p5 a b'],
  ['an own message that the server also delivers', [sending('a'), own('a', 3), own('a', 3, true), peer(4)], 'a p4'],
  ['a refused one stays where it failed', [peer(1), sending('a'), own('a', '', false), peer(2)], 'p1 a p2'],
  [
    'a history that comes after a refusal',
    [sending('a'), { ...own('a', '', false), timestamp: '2026-03-05 10:01:00' }, peer(1), peer(2)],
    'p1 p2 a',
  ],
  ['an edit', [peer(1), peer(2), { ...peer(1), content: 'new' }], 'new p2'],
])('holds each message once and in order: %s', (_, records, expected) => {
  const held = mergeRecords([], records, '1')
  expect(held.map(({ content }) => content).join(' ')).toBe(expected)
})

it.each([
  ['the newest page', [3, 5], true, 'p1 p2 p3 p5 a'],
  ['an older page', [2, 4], false, 'p1 p2 p4 p5 p6 a'],
  ['an empty page', [], true, 'p1 p2 p3 p4 p5 p6 a'],
])('drops messages that another device has deleted, by %s', (_, ids, isNewest, expected) => {
  const held = mergeRecords([], [...[1, 2, 3, 4, 5, 6].map(peer), sending('a')], '1')
  const left = withoutDeleted(held, ids.map(peer), isNewest)
  expect(left.map(({ content }) => content).join(' ')).toBe(expected)
})

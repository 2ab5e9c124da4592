/** Reads the sample conversations from `chats.txt`. A heading names two people. The line "9.2 > 你好" below it is a
 *  message that the first person wrote about 9 days ago. Lines with "<" are by the second person. */
import { readFileSync } from 'node:fs'
import { messageKind, type ChatMessageType } from '../../src/model/chat'
import { houseCard, roomCard } from '../../src/model/chatCards'
import { chatBetween, markRead, addMessage, sideOf } from '../data/chats'
import { people, type User } from '../data/people'
import { estates } from '../data/projects'
import { onShelf, rooms } from '../data/rooms'
import { ago, DAY, stamp } from '../data/seed'
import { sampleInvitation } from './invitations'

const homeOf = (from: User, layout: string) =>
  rooms.find((room) => room.with_user === from.id && room.SJ && room.HX?.startsWith(layout) && onShelf(room))!

const attachments: Record<string, (rest: string, from: User) => [ChatMessageType, string | object]> = {
  图片: (key) => [messageKind.picture, key],
  视频: (key) => [messageKind.video, key],
  文件: (path) => [messageKind.file, { path, filename: path.split('/').at(-1), size: 48_128, ext: 'pdf' }],
  房源: (layout, from) => [messageKind.listing, roomCard(homeOf(from, layout))],
  楼盘: () => [messageKind.listing, houseCard(estates.find(({ fresh }) => fresh)!)],
  邀请: (brings) => [messageKind.invite, sampleInvitation(brings === '房源' ? 'room' : 'client')],
}

function sample(text: string, from: User) {
  const [, kind = '', rest = ''] = /^\[(.+?)\] ?(.*)$/.exec(text) ?? []
  const [messageType, content] = attachments[kind]?.(rest, from) ?? [messageKind.text, text]
  return { messageType, content: typeof content === 'string' ? content : JSON.stringify(content) }
}

/** Turns the age of a message in days into its time. From 1 day on, this is between 9:00 and 21:00 on that day. Below 1
 *  day, it is within the last three hours. This keeps the messages in order, even just after midnight. */
function timeOf(days: number): string {
  if (days < 1) return ago(days / 8)
  const midnight = new Date().setHours(0, 0, 0, 0)
  return stamp(midnight - Math.floor(days) * DAY + (21 - (days % 1) * 12) * 3_600_000)
}

for (const section of readFileSync(new URL('./chats.txt', import.meta.url), 'utf8')
  .split(/^# /m)
  .slice(1)) {
  const [head = '', ...lines] = section.trim().split('\n')
  const [first, second, pinned] = head.split(' ')
  const [me, other] = [first, second].map((name) => people.find(({ card_name }) => card_name === name)!) as [User, User]
  const chat = chatBetween(me, other)
  for (const line of lines) {
    const [, days, side, text = ''] = /^(\S+) ([<>]) (.+)$/.exec(line)!
    const from = side === '>' ? me : other
    addMessage(chat, from, { ...sample(text, from), chatNo: '' }, timeOf(Number(days)))
    markRead(chat, from)
    // Only the last day's messages are still unread.
    if (Number(days) >= 1) markRead(chat, side === '>' ? other : me)
  }
  if (pinned) sideOf(chat, me).top = Date.now()
}

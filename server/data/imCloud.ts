/** The conversations of the IM cloud, and the events that tell clients what is new. */
import type { ImContent, ImDraft, ImEvent, ImFace, ImMessage, ImTarget } from '../../src/platform/im/records'
import { findUserById } from '../../src/tables/imDirectory'
import { groupsOf, type Group } from './groups'
import { people } from './people'
import { blocks } from './relations'

export interface Posted extends ImDraft {
  talk: Talk
  from: string
  timestamp: number
  recalled: boolean
}

interface Side {
  /** The time of the latest message that the user has read. */
  read: number
  /** The time of the latest message that the user had seen when removing the conversation from the list. A later
   *  message brings the conversation back. */
  removed: number
  top: boolean
  deleted: Set<Posted>
}

export interface Talk {
  /** A conversation has either a group or a pair of users. */
  group?: Group
  pair?: string[]
  /** Oldest first. */
  messages: Posted[]
  sides: Map<string, Side>
}

const talks = new Map<string, Talk>()
export const messagesById = new Map<string, Posted>()

export const accountOf = (id: string) => people.find((one) => String(one.id) === id)
function faceOf(id: string): ImFace | undefined {
  const user = accountOf(id)
  return user ? { name: user.nickname, avatar: user.avatar } : findUserById(id)
}

export const membersOf = ({ group, pair }: Talk) => group?.members ?? pair!
const peerIn = (talk: Talk, id: string) => talk.pair!.find((one) => one !== id)!

export function sideOf({ sides }: Talk, id: string): Side {
  if (!sides.has(id)) sides.set(id, { read: 0, removed: 0, top: false, deleted: new Set() })
  return sides.get(id)!
}

export function talkOf(me: string, { scene, id }: ImTarget): Talk | undefined {
  const group = scene === 'group' ? groupsOf(me).find(({ uuid }) => uuid === id) : undefined
  if (scene === 'group' ? !group : id === me || !faceOf(id)) return undefined
  const pair = group ? undefined : [me, id].sort()
  const key = pair?.join() ?? id
  if (!talks.has(key)) talks.set(key, { group, pair, messages: [], sides: new Map() })
  return talks.get(key)
}

export const lastTime = ({ messages }: Talk) => messages.at(-1)?.timestamp ?? 0
/** Whether the user `id` gets messages from the user `from`. In a group, a block by `id` prevents that. In a private
 *  chat this is always true: after a block the cloud refuses new messages there, and the old ones stay. */
const hears = ({ group }: Talk, id: string, from: string) => !group || !blocks.has({ id: Number(id) }, Number(from))
export const receiversOf = (talk: Talk, from: string) => membersOf(talk).filter((id) => hears(talk, id, from))
const isFor = (talk: Talk, me: string) => (one: Posted) =>
  !sideOf(talk, me).deleted.has(one) && hears(talk, me, one.from)
export const historyOf = (talk: Talk, me: string) => talk.messages.filter(isFor(talk, me))

export function unreadOf(talk: Talk, me: string): Posted[] {
  const { read, removed } = sideOf(talk, me)
  const seen = talk.messages.findLastIndex(({ timestamp }) => timestamp <= Math.max(read, removed))
  const counts = ({ from, recalled }: Posted) =>
    from !== me && !recalled && !blocks.has({ id: Number(me) }, Number(from))
  return talk.messages.slice(seen + 1).filter((one) => counts(one) && isFor(talk, me)(one))
}

/** Gives each message a later time stamp than the one before. Clients ask for the messages before a time stamp, and
 *  could miss one of two messages with the same time stamp. */
export function addCloudMessage(talk: Talk, from: string, draft: ImDraft, at = Date.now()): Posted {
  const message = { ...draft, talk, from, timestamp: Math.max(at, lastTime(talk) + 1), recalled: false }
  talk.messages.push(message)
  messagesById.set(message.messageId, message)
  return message
}

export function showMessage({ talk, from, payload, notification, ...message }: Posted, me: string): ImMessage {
  const to = talk.pair && peerIn(talk, from)
  return {
    ...message,
    ...(message.recalled && from !== me ? { payload: {} } : { payload, notification }),
    ...(to ? { receiverId: to, read: sideOf(talk, to).read >= message.timestamp } : { groupId: talk.group!.uuid }),
    senderId: from,
    senderData: faceOf(from) ?? { name: '', avatar: '' },
    status: 'success',
  }
}

export function conversationsOf(me: string): ImContent {
  const conversations = [...talks.values()].flatMap((talk) => {
    const last = membersOf(talk).includes(me) && talk.messages.findLast(isFor(talk, me))
    if (!last || last.timestamp <= sideOf(talk, me).removed) return []
    const { group } = talk
    const other = group
      ? { type: 'group' as const, groupId: group.uuid, data: { name: group.name, avatar: group.avatar } }
      : { type: 'private' as const, userId: peerIn(talk, me), data: faceOf(peerIn(talk, me))! }
    return {
      ...other,
      unread: unreadOf(talk, me).length,
      top: sideOf(talk, me).top,
      lastMessage: showMessage(last, me),
    }
  })
  conversations.sort((a, b) => Number(b.top) - Number(a.top) || b.lastMessage.timestamp - a.lastMessage.timestamp)
  return { conversations, unreadTotal: conversations.reduce((sum, { unread }) => sum + unread, 0) }
}

/** An event is built when it is delivered, since the message may have been recalled meanwhile. */
type Logged = () => ImEvent
type Listener = (event: ImEvent & { number: number }) => void
const inboxes = new Map<string, { log: Logged[]; listeners: Set<Listener>; list: Logged }>()

function inboxOf(id: string) {
  const list: Logged = () => ({ event: 'conversations', data: conversationsOf(id) })
  if (!inboxes.has(id)) inboxes.set(id, { log: [], listeners: new Set(), list })
  return inboxes.get(id)!
}

/** Sends each user the event, if one is given, and then the user's current list of conversations. */
export function sendEvent(ids: string[], event?: (to: string) => ImEvent): void {
  for (const id of ids) {
    const { log, listeners, list } = inboxOf(id)
    for (const logged of event ? [() => event(id), list] : [list]) {
      const number = log.push(logged)
      if (!listeners.size) continue
      const event = { ...logged(), number }
      listeners.forEach((hear) => hear(event))
    }
  }
}

/** Sends a user all events after the number `since`, and then each new event. */
export function followEvents(id: string, since: number, hear: Listener): { latest: number; stop(): void } {
  const { log, listeners, list } = inboxOf(id)
  // `sendEvent` adds the user's list of conversations to the log after each event. Only the last list is sent, since it
  // replaces the earlier ones.
  log.forEach((logged, at) => {
    if (at >= since && (logged !== list || at === log.length - 1)) hear({ ...logged(), number: at + 1 })
  })
  listeners.add(hear)
  return { latest: log.length, stop: () => void listeners.delete(hear) }
}

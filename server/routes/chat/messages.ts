/** Messages and notices, contacts, friend requests and group chats. */
import * as user from '../../../src/api/user'
import type { GroupChat, Message, Notice } from '../../../src/model/message'
import { answer, refuse, type Ask } from '../../answers'
import { personOf } from '../../data/agencies'
import { itemBehind, messages, type StoredMessage } from '../../data/messages'
import { items } from '../../data/news'
import { isWanted, showFeedCard, speakerOn } from '../../data/newsViews'
import { people, userOf, type User } from '../../data/people'
import { follows } from '../../data/relations'
import { JOINT } from '../../data/rooms'
import { ago, same, sequence, stamp, uuidOf } from '../../data/seed'
import { listOf, parsed, recordOf } from '../../json'
import { done, ok, paged } from '../../lists'
import { userByPhone } from '../../sessions'
import { findPeople } from '../profile/people'

// Messages

const own = (ask: Ask, type?: string) => {
  const me = ask.user()
  const rows = messages.filter((one) => one.to === me.id && (!type || one.type === type))
  return rows.toSorted((a, b) => b.top - a.top)
}
const chosen = (ask: Ask, name: string) =>
  own(ask).find(({ id }) => same(id, ask.arg[name])) ?? refuse(404, '消息不存在')

/** The number 1 asks for the first picture of what the message is about. */
const show =
  (me: User) =>
  (message: StoredMessage): Message => {
    const { id, title, content, image, path, read_at, created_at } = message
    const item = itemBehind(message)
    const cover = item?.cover.join(JOINT)
    return {
      id,
      data: { title, content, image, path, notify_flag: cover ? 1 : 0 },
      detail: cover ? { cover } : null,
      users: message.from ? { user: speakerOn(item, message.from, me) } : null,
      read_at,
      created_at,
    }
  }

answer(user.noticeMessageList, (ask) => paged(ask, own(ask, ask.text('type')), show(ask.user())))
answer(user.messageRead, (ask) => {
  chosen(ask, 'message_id').read_at ??= stamp()
  return done
})
answer(user.messageReadAll, (ask) => {
  for (const message of own(ask, ask.text('type_flag'))) message.read_at ??= stamp()
  return done
})
answer(user.messageTop, (ask) => {
  chosen(ask, 'message_id').top = Date.now()
  return done
})
const remove = (name: string) => (ask: Ask) => {
  messages.splice(messages.indexOf(chosen(ask, name)), 1)
  return done
}
answer(user.delMessage, remove('message_id'))
answer(user.noticeMessageDelete, remove('id'))

// The same messages as the older message centre shows them

const notice =
  (me: User) =>
  (message: StoredMessage): Notice => ({
    id: message.id,
    title: message.from
      ? `${speakerOn(itemBehind(message), message.from, me).nickname}${message.title}了你`
      : message.title,
    notice_explain: '',
    desc: message.content,
    path: message.path ?? '/pages/home/homePage/index',
    status: message.read_at ? 1 : 0,
    created_at: message.created_at,
  })
const unread = (ask: Ask, type?: string) => own(ask, type).filter(({ read_at }) => !read_at)

answer(user.newsstatistics, (ask) => ok({ notice: unread(ask).length }))
answer(user.messageCountNum, (ask) =>
  ok({ notify: unread(ask, 'notify').length, call_me: unread(ask, 'call_me').length }),
)
answer(user.noticelist, (ask) => ({ ...done, list: own(ask, 'notify').map(notice(ask.user())) }))
answer(user.pushlists, (ask) => ({ ...done, list: own(ask, 'notify').map(notice(ask.user())) }))
answer(user.dynamiclist, (ask) => ({ ...done, list: own(ask, 'call_me').map(notice(ask.user())) }))
answer(user.notifyType, (ask) => {
  const rows = own(ask, ask.text('type') === 'DYNAMIC' ? 'call_me' : 'notify')
  return ok(rows.filter(({ read_at }) => !!read_at === (ask.text('is_read') === '1')).map(notice(ask.user())))
})
answer(user.readnotice, (ask) => {
  chosen(ask, 'notice_id').read_at ??= stamp()
  return done
})
answer(user.delnotice, remove('notice_id'))

/** 1 is what the followed authors published, 2 what is most read. */
answer(user.dynamicList, (ask) => {
  const me = ask.user()
  const wanted = items.filter((item) => isWanted(item, me) && item.by !== me.id)
  const rows =
    ask.number('action') === 2
      ? wanted.toSorted((a, b) => b.heat - a.heat)
      : wanted.filter((item) => follows.has(me, item.by) && !item.anonymous)
  return { ...done, data: { data: paged(ask, rows, (item) => showFeedCard(item, me)).data } }
})

// Friends: accepted requests, and people who follow each other

interface Request {
  id: number
  from: number
  to: number
  is_agree: number
}
const nextRequest = sequence(41_001)
const requests: Request[] = [
  { id: nextRequest(), from: people[15]!.id, to: people[0]!.id, is_agree: 0 },
  { id: nextRequest(), from: people[11]!.id, to: people[0]!.id, is_agree: 1 },
]
const between = (one: User, other: User) =>
  requests.find(({ from, to }) => (from === one.id && to === other.id) || (from === other.id && to === one.id))

const friendsOf = (me: User) =>
  people.filter(
    (one) => one !== me && (between(me, one)?.is_agree || (follows.has(me, one.id) && follows.has(one, me.id))),
  )

const contact = (one: User) => ({ ...personOf(one), phone: one.phone, im_user_id: one.id })
answer(user.mobileContacts, (ask) => {
  const list = friendsOf(ask.user()).map(({ id, nickname, avatar }) => ({ im_user_id: id, nickname, avatar }))
  return { ...done, list }
})
answer(user.searchUser, (ask: Ask) => {
  const me = ask.user()
  const byId = userOf(ask.text('byid'))
  const words = ask.text('keyword').trim()
  const found = ask.text('byid') ? (byId ? [byId] : []) : words ? findPeople(words).filter((one) => one !== me) : []
  // A phone number is shown only to those who searched for it.
  return { ...done, list: found.map((one) => ({ ...contact(one), phone: one.phone === words ? one.phone : '' })) }
})

/** The phone's address book, as far as the user has imported it. */
const books = new Map<number, { name: string; phone: string }[]>()
answer(user.importMail, (ask) => {
  const me = ask.user()
  const list = listOf(ask.arg.list).slice(0, 2000).map(recordOf)
  const rows = list.map(({ name, phone }) => ({ name: String(name ?? ''), phone: String(phone ?? '') }))
  books.set(
    me.id,
    rows.filter(({ phone }) => phone),
  )
  return done
})
answer(user.mailList, (ask) => {
  const known = (books.get(ask.user().id) ?? []).map((entry) => {
    const one = userByPhone(entry.phone)
    return { ...entry, user: one ? personOf(one) : null }
  })
  return { ...done, list: known }
})

answer(user.addFriends, (ask) => {
  const me = ask.user()
  const other = userOf(ask.text('uuid')) ?? refuse(404, '用户不存在')
  if (other === me) refuse(422, '不能添加自己')
  if (between(me, other)) return { ...done, msg: '已发起过好友请求' }
  requests.unshift({ id: nextRequest(), from: me.id, to: other.id, is_agree: 0 })
  return { ...done, msg: '好友请求已发送' }
})
answer(user.newFriends, (ask) => {
  const me = ask.user()
  const concerned = requests.filter(({ from, to }) => from === me.id || to === me.id)
  return {
    ...done,
    list: concerned.map(({ id, from, to, is_agree }) => {
      const [asking, asked] = [userOf(from)!, userOf(to)!]
      return {
        id,
        uuid: String(to),
        name: asked.nickname,
        avatar: asked.avatar,
        u_name: asking.nickname,
        u_avatar: asking.avatar,
        is_agree,
      }
    }),
  }
})
answer(user.acceptFriends, (ask) => {
  const me = ask.user()
  const request =
    requests.find(({ id, to }) => same(id, ask.arg.request_id) && to === me.id) ?? refuse(404, '好友请求不存在')
  request.is_agree = 1
  return done
})

// Group chats

interface Group extends Omit<GroupChat, 'userList'> {
  id: number
  members: string[]
  created_at: string
}
const nextGroup = sequence(42_001)
const groups: Group[] = []

const ids = (text: string): string[] => {
  const list = parsed(text)
  return Array.isArray(list) ? [...new Set(list.map(String))].filter((id) => userOf(id)) : refuse(422, '成员列表不正确')
}
function createGroup(name: string, owner: User, members: string[], created_at = stamp()): Group {
  const id = nextGroup()
  const group = { id, uuid: uuidOf('group', id), name, avatar: owner.avatar, user_id: owner.id, members, created_at }
  groups.unshift(group)
  return group
}
const [reader, agent, keeper] = people as [User, User, User, ...User[]]
createGroup(
  '湖滨看房小分队',
  reader,
  [reader, agent, keeper, people[7]!].map(({ id }) => String(id)),
  ago(8),
)
createGroup(
  '安居置业湖滨店',
  keeper,
  [keeper, agent, people[18]!, people[13]!].map(({ id }) => String(id)),
  ago(90),
)

const showGroup = ({ members, created_at: _, ...group }: Group): GroupChat => ({
  ...group,
  userList: JSON.stringify(members),
})
const isIn = (group: Group, me: User) => group.members.includes(String(me.id))

answer(user.groupChatList, (ask) => {
  const me = ask.user()
  return { ...done, list: groups.filter((group) => isIn(group, me)).map(showGroup) }
})
answer(user.groupChatInterface, (ask) => {
  const me = ask.user()
  return { ...done, list: groups.filter((group) => group.uuid === ask.text('uuid') && isIn(group, me)).map(showGroup) }
})
answer(user.checktest, (ask) => {
  const me = ask.user()
  const members = [...new Set([...ids(ask.text('userList')), String(me.id)])]
  if (members.length < 2) refuse(422, '请选择群成员')
  return { ...done, data: showGroup(createGroup(ask.text('name', '群聊').slice(0, 10), me, members)) }
})

/** The creator edits the group; everybody else may only leave it. */
answer(user.editgroup, (ask) => {
  const me = ask.user()
  const group = groups.find((one) => same(one.id, ask.arg.imid) && isIn(one, me)) ?? refuse(404, '群聊不存在')
  const members = ask.arg.userList === undefined ? group.members : ids(ask.text('userList'))
  const leaving = group.members.filter((id) => !members.includes(id)).join() === String(me.id)
  const onlyLeaves = leaving && members.length === group.members.length - 1 && ask.arg.name === undefined
  if (!same(group.user_id, me.id) && !onlyLeaves) refuse(403, '只有群主可以这样做')
  if (!members.length) groups.splice(groups.indexOf(group), 1)
  group.members = members
  group.name = ask.text('name', group.name).slice(0, 10)
  group.avatar = ask.text('avatar', group.avatar)
  return done
})

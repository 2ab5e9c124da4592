/** Contacts, friend requests and group chats. */
import * as user from '../../../src/api/user'
import { lengthOf, phoneOf } from '../../../src/utils/written'
import { LONGEST_GROUP_NAME } from '../../../src/model/message'
import { answer, refuse, type Ask } from '../../answers'
import { demandNoBlock } from '../../apart'
import { personOf } from '../../data/agencyViews'
import { notify } from '../../data/events'
import { askFriend, createGroup, groupsOf, otherIn, requestsOf, showGroup, type FriendRequest } from '../../data/groups'
import { sendEvent } from '../../data/imCloud'
import { GONE, isGone, userOf, type User } from '../../data/people'
import { apart } from '../../data/relations'
import { same } from '../../data/seed'
import { checked, list, nameText, text, textUpTo } from '../../fields'
import { listOf, parsed, recordOf } from '../../json'
import { done } from '../../lists'
import { findPeople } from '../profile/people'

/** The user's friend requests. An accepted request is a friendship. */
const unblockedRequests = (me: User) => requestsOf(me).filter((request) => !apart(me, otherIn(request, me)))
/**
 * A pending request contributes nothing. Someone who is `apart` from the user is left out as well,
 * but the request itself stays, so the friendship returns when the block ends.
 */
const contactsOf = (me: User) =>
  unblockedRequests(me).flatMap((request) => (request.is_agree ? otherIn(request, me) : []))

answer(user.mobileContacts, (ask) => {
  const contacts = contactsOf(ask.user())
  return { ...done, list: contacts.map(({ id, nickname, avatar }) => ({ im_user_id: id, nickname, avatar })) }
})

answer([user.searchUser, user.searchUserId], (ask: Ask) => {
  ask.user()
  const byId = userOf(ask.text('byid'))
  // An id that finds a user wins over the keyword, which is then ignored.
  const words = byId ? '' : phoneOf(ask.text('keyword').trim())
  // Without an id or a keyword the list is empty, so an empty search doesn't reach `findPeople`.
  const found = byId ? [byId] : words ? findPeople(words, ask.me) : []
  // Shows a phone number only to someone who searched for exactly that number. A search by
  // nickname or id leaves it empty.
  const show = (one: User) => ({ ...personOf(one), im_user_id: one.id, phone: one.phone === words ? one.phone : '' })
  return { ...done, list: found.map(show) }
})

/**
 * By user id. The books are only in memory, so a restart of the server empties them.
 */
const addressBooks = new Map<number, { name: string; phone: string }[]>()
answer(user.importMail, (ask) => {
  const me = ask.user()
  const list = listOf(ask.arg.list).slice(0, 2000).map(recordOf)
  const rows = list.map(({ name, phone }) => ({ name: String(name ?? ''), phone: String(phone ?? '') }))
  // Each import replaces the whole earlier book. Entries without a phone are dropped, and those
  // after the first 2000 were cut off above.
  addressBooks.set(
    me.id,
    rows.filter(({ phone }) => phone),
  )
  return done
})
/** Lists the phone's address book. Only friends' entries name the person's account: if all did, a user could
 *  look up thousands of phone numbers at once, past the daily limit of `findByPhone`. */
answer(user.mailList, (ask) => {
  const me = ask.user()
  // Keyed by the friend's own phone. The entries below go through `phoneOf` before the comparison,
  // but are returned as the user's phone wrote them.
  const contacts = new Map(contactsOf(me).map((one) => [one.phone, personOf(one)]))
  const book = addressBooks.get(me.id) ?? []
  return { ...done, list: book.map((entry) => ({ ...entry, user: contacts.get(phoneOf(entry.phone)) ?? null })) }
})

/**
 * Can be called again for an accepted request: the answer is the same, but the other user is
 * notified only the first time.
 */
function agree(me: User, request: FriendRequest) {
  if (!request.is_agree) notify('friendship', me, request.from)
  request.is_agree = 1
  return done
}

answer(user.addFriends, (ask) => {
  const me = ask.user()
  const other = userOf(ask.text('uuid')) ?? refuse(404, '用户不存在')
  if (other === me) refuse(422, '不能添加自己')
  if (isGone(other)) refuse(422, GONE)
  demandNoBlock(me, other, '无法添加该用户')
  // `requestsOf` covers both directions, so two users have at most one request between them. A
  // friendship or the user's own pending request changes nothing below, and only a pending request
  // from the other user is accepted.
  const existing = requestsOf(me).find((request) => otherIn(request, me) === other)
  if (existing && (existing.is_agree || existing.from === me)) return { ...done, msg: '已发起过好友请求' }
  // Each has asked the other, so they become friends at once.
  if (existing) return agree(me, existing)
  askFriend(me, other)
  notify('friendRequest', me, other)
  return { ...done, msg: '好友请求已发送' }
})
// Contains sent and received requests, accepted ones included. `uuid`, `name` and `avatar`
// describe the recipient, while the fields with `user_id` and `u_` describe the sender.
answer(user.newFriends, (ask) => ({
  ...done,
  list: unblockedRequests(ask.user()).map(({ id, from, to, is_agree }) => ({
    id,
    uuid: String(to.id),
    name: to.nickname,
    avatar: to.avatar,
    user_id: from.id,
    u_name: from.nickname,
    u_avatar: from.avatar,
    is_agree,
  })),
}))
answer(user.acceptFriends, (ask) => {
  const me = ask.user()
  const request =
    unblockedRequests(me).find(({ id }) => same(id, ask.text('request_id'))) ?? refuse(404, '好友请求不存在')
  // The sender can't accept for the recipient. Once the request is accepted, the sender may call
  // this too, and `agree` then does nothing new.
  if (request.to !== me && !request.is_agree) refuse(403, '请等待对方同意')
  return agree(me, request)
})

// Groups

const named = checked(nameText, (name) => name.trim() !== '', '群聊名称不能为空')
const groupFields = {
  name: checked(named, (name) => lengthOf(name) <= LONGEST_GROUP_NAME, `群聊名称超过${LONGEST_GROUP_NAME}个字符！`),
  avatar: text,
  // Arrives as a string of JSON, whose length is checked before it is parsed.
  userList: (json: unknown) => list(text)(parsed(textUpTo(10_000)(json))),
}
/**
 * Drops unknown ids and repeats, and writes the rest as strings, the form in which groups keep
 * their members. If only user 3 exists, `['3', '3', '999']` becomes `['3']`.
 */
const idsOfUsers = (ids: string[]) => [...new Set(ids.flatMap((id) => userOf(id)?.id ?? []).map(String))]
/**
 * Keeps only the user's contacts. Users are never their own contacts, so whoever creates a group
 * must be added separately.
 */
function invited(me: User, ids: string[]): string[] {
  const contacts = new Set(contactsOf(me).map(({ id }) => String(id)))
  return idsOfUsers(ids).filter((id) => contacts.has(id))
}

answer(user.groupChatList, (ask) => ({ ...done, list: groupsOf(ask.user().id).map(showGroup) }))
answer(user.groupChatInterface, (ask) => {
  const found = groupsOf(ask.user().id).filter(({ uuid }) => uuid === ask.text('uuid'))
  return { ...done, list: found.map(showGroup) }
})
answer(user.checktest, (ask) => {
  const me = ask.user()
  const { name = '群聊', userList = [] } = ask.fields(groupFields)
  return { ...done, data: showGroup(createGroup(name, me, [...invited(me, userList), String(me.id)])) }
})

/** To dissolve the group, its owner sends an empty `userList`. To leave it, any other member sends a `userList` without
 *  the member's own id. Nobody can remove another member: the others stay even if `userList` lacks them. */
answer(user.editgroup, (ask) => {
  const me = String(ask.user().id)
  const group = groupsOf(me).find(({ id }) => same(id, ask.text('imid'))) ?? refuse(404, '群聊不存在')
  // Kept from before the change, because the event at the end must also reach those who are no
  // longer members.
  const before = group.members
  const isOwner = same(group.user_id, me)
  // Without a `userList` the members stay as they are, so a new name or avatar can be sent alone.
  const { userList = before, ...face } = ask.fields(groupFields)
  if (!userList.length && !isOwner) refuse(403, '只有群主可以解散群聊')
  if (userList.length && !userList.includes(me) && isOwner) refuse(403, '群主只能解散群聊')
  // Only the user's own id can drop out here. If 13 sends `[12]` to a group of 13, 12 and 14, then
  // 12 and 14 stay: 14 is missing from the list but isn't removed.
  const staying = before.filter((id) => id !== me || userList.includes(me))
  Object.assign(group, face, {
    members: userList.length ? idsOfUsers([...staying, ...invited(ask.user(), userList)]) : [],
  })
  sendEvent(idsOfUsers([...before, ...group.members]))
  return done
})

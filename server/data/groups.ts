/** Friends and group chats of the IM cloud. */
import type { GroupChat } from '../../src/model/message'
import { people, userOf, type User } from './people'
import { dropFrom, sequence, uuidOf } from './seed'

export interface FriendRequest {
  id: number
  from: User
  to: User
  is_agree: number
}
const nextRequest = sequence(41_001)
/** Latest first. An accepted request is a friendship. */
const requests: FriendRequest[] = []

export const askFriend = (from: User, to: User, is_agree = 0) =>
  void requests.unshift({ id: nextRequest(), from, to, is_agree })
export const requestsOf = (me: User) => requests.filter(({ from, to }) => from === me || to === me)
export const otherIn = ({ from, to }: FriendRequest, me: User) => (from === me ? to : from)

export interface Group extends Omit<GroupChat, 'userList'> {
  members: string[]
}
const nextGroup = sequence(42_001)
/** Latest first. A dissolved group has no members. */
export const groups: Group[] = []

export function createGroup(name: string, owner: User, members: string[]): Group {
  const id = nextGroup()
  const group = { id, uuid: uuidOf('group', id), name, avatar: owner.avatar, user_id: owner.id, members }
  groups.unshift(group)
  return group
}

export const groupsOf = (id: string | number) => groups.filter(({ members }) => members.includes(String(id)))
export const showGroup = ({ members, ...group }: Group): GroupChat => ({ ...group, userList: JSON.stringify(members) })

export function leaveGroups(one: User): void {
  for (const group of groupsOf(one.id)) {
    group.members = group.members.filter((id) => id !== String(one.id))
    const [next] = group.members.flatMap((id) => userOf(id) ?? [])
    if (group.user_id === one.id && next) group.user_id = next.id
    if (group.avatar === one.avatar && next) group.avatar = next.avatar
  }
  dropFrom(requests, ({ from, to }) => from === one || to === one)
}

// Sample content. The numbers in `friends` and `members` are indexes of `people`.

const friends = [
  [2, 7, 11, 12, 17, 26],
  [2, 13, 17, 18, 29, 34],
  [10, 13, 18, 36],
]
friends.forEach((others, at) =>
  others.forEach((other, n) =>
    n % 2 ? askFriend(people[at]!, people[other]!, 1) : askFriend(people[other]!, people[at]!, 1),
  ),
)
askFriend(people[15]!, people[0]!)

for (const [name, picture, members] of [
  ['湖滨看房小分队', 'river1-1s', [0, 1, 2, 7]],
  ['安居置业湖滨店', 'street-2s', [2, 1, 18, 13]],
] as const) {
  const ids = members.map((at) => String(people[at]!.id))
  createGroup(name, people[members[0]]!, ids).avatar = `/oss/seed/${picture}.svg`
}

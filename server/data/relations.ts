/** Who follows, likes and blocks whom. */
import { Marks } from './reactions'
import { people, userOf, type User } from './people'
import { ago, chance } from './seed'

type Someone = { id: number } | undefined

export const follows = new Marks()
export const blocks = new Marks()
/** Blocks of anonymous writers hide only what they write anonymously: anything more would tell who they are. */
export const unsignedBlocks = new Marks()
export const agentLikes = new Marks()
/** Whom a user mentioned, latest first. */
export const mentions = new Marks()

const users = (ids: number[]) => ids.flatMap((id) => userOf(id) ?? [])
export const followed = (by: { id: number }): User[] => users(follows.of(by).map(({ on }) => on))
export const fansOf = (of: { id: number }): User[] => people.filter((one) => follows.has(one, of.id))

/** 1 none, 2 only the other follows, 3 only the viewer follows, 4 both. */
export const relation = (me: Someone, other: { id: number }): number =>
  1 + (follows.has(other, me?.id ?? 0) ? 1 : 0) + (follows.has(me, other.id) ? 2 : 0)

/** A block in either direction. */
export const apart = (one: Someone, other: { id: number }): boolean =>
  blocks.has(one, other.id) || blocks.has(other, one?.id ?? 0)

const known = people.filter(({ introduction, is_youth_mode }) => introduction && !is_youth_mode)
known.forEach((by, at) =>
  known.forEach((on, place) => {
    if (by !== on && chance(by.id * 53 + on.id, 1, 10) < 3) follows.set(by, on.id, true, ago(1 + ((at + place) % 60)))
  }),
)
const [reader] = people as [User, ...User[]]
for (const name of ['李牧远', '周明远', '江雨桐', '蔡文博', '苏晚晴']) {
  follows.set(reader, people.find(({ card_name }) => card_name === name)!.id, true, ago(name.charCodeAt(0) % 30))
}
mentions.set(reader, people[6]!.id, true, ago(3))
mentions.set(reader, people[2]!.id, true, ago(1))

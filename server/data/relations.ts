/** Relations between users: follows, likes, blocks and mentions. */
import { Marks } from './reactions'
import { people, userOf, type User, type Someone } from './people'
import { ago, chance, stamp } from './seed'

/** The follows, also those that have ended: statistics show an author's followers on any past day. */
class Follows extends Marks {
  private ended: { on: number; from: string; until: string }[] = []

  override set(by: { id: number }, on: number, wanted: boolean, at = stamp()): void {
    const existing = this.of(by).find((mark) => mark.on === on)
    if (wanted === !!existing) return
    if (existing) this.ended.push({ on, from: existing.at, until: at })
    super.set(by, on, wanted, at)
  }

  /** The periods in which others have followed this user. A period that still lasts has no `until`. */
  spells = (on: number): { from: string; until?: string }[] => [
    ...this.to(on).map(({ at }) => ({ from: at })),
    ...this.ended.filter((spell) => spell.on === on),
  ]
}

export const follows = new Follows()
export const blocks = new Marks()
/** Blocks of anonymous writers. They hide only the writer's anonymous texts: if signed texts disappeared, too, the
 *  blocking user could tell who the writer is. */
export const anonymousBlocks = new Marks()
export const agentLikes = new Marks()
/** The users that each writer has chosen to mention, latest first. */
export const mentionedUsers = new Marks()

const users = (ids: number[]) => ids.flatMap((id) => userOf(id) ?? [])
export const followed = (by: { id: number }): User[] => users(follows.of(by).map(({ on }) => on))
export const fansOf = (of: { id: number }): User[] =>
  users(
    follows
      .to(of.id)
      .toSorted((a, b) => b.at.localeCompare(a.at))
      .map(({ by }) => by),
  )

/** Follows between two users: 1 none, 2 only `other` follows `me`, 3 only `me` follows `other`, 4 both. */
export const relation = (me: Someone, other: { id: number }): number =>
  1 + (follows.has(other, me?.id ?? 0) ? 1 : 0) + (follows.has(me, other.id) ? 2 : 0)

/** Whether one of the two has blocked the other. */
export const apart = (one: Someone, other: { id: number }): boolean =>
  blocks.has(one, other.id) || blocks.has(other, one?.id ?? 0)

export function endFollows(one: { id: number }): void {
  for (const { on } of follows.of(one)) follows.set(one, on, false)
  for (const { by } of follows.to(one.id)) follows.set({ id: by }, one.id, false)
}

const [reader] = people as [User, ...User[]]
const sociable = people.filter(({ introduction, is_youth_mode }) => introduction && !is_youth_mode)
sociable.forEach((by, at) =>
  sociable.forEach((on, place) => {
    // The reader and the agent, the first two sample users, don't follow each other at the start.
    if (by === on || at + place === 1) return
    const luck = chance(by.id * 53 + on.id, 1, 10)
    const since = 1 + ((at + place) % 60)
    if (luck < 4 || (on === reader && luck < 6)) follows.set(by, on.id, true, ago(since))
    if (luck === 3) follows.set(by, on.id, false, ago(since / 3))
  }),
)
for (const name of ['李牧远', '周明远', '江雨桐', '蔡文博', '苏晚晴']) {
  follows.set(reader, people.find(({ card_name }) => card_name === name)!.id, true, ago(name.charCodeAt(0) % 30))
}
mentionedUsers.set(reader, people[6]!.id, true, ago(3))
mentionedUsers.set(reader, people[2]!.id, true, ago(1))

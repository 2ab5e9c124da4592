/** The sample conversations of the IM cloud. A line of `imCloud.txt` tells how many hours ago a message was sent, who
 *  sent it, and what it says. */
import { readFileSync } from 'node:fs'
import type { ImPayload, ImTarget } from '../../src/platform/im/records'
import { groups } from '../data/groups'
import { membersOf, addCloudMessage, sideOf, talkOf } from '../data/imCloud'
import { people, type User } from '../data/people'
import { sequence } from '../data/seed'
import { sampleInvitation } from './invitations'

/**
 * Turns the sections of `imCloud.txt` into stored conversations on import. A heading names a
 * person and then a group or a second person, which together select the talk. Each line below it
 * becomes a message, with a payload built by the entry of `attachments` for its type, or plain
 * text if there is none. An `invit` line also creates an invitation for its card. Read marks
 * follow the lines one by one, so a section has to run from its oldest message to its newest.
 */
function invitation(brings: string, { id, nickname, avatar }: User): ImPayload {
  const card = sampleInvitation(brings === '房源' ? 'room' : 'client')
  // The value holds the amount, the area and the layout in this order: `500·90·3室` gives `500万`,
  // `90m²` and `3室`.
  const [JE, MJ, HX] = card.customerDemand[0]!.value!.split('·')
  const cover = card.cover.replace('/oss/', '')
  const offer =
    brings === '房源'
      ? { room: { name: card.name, cover, HX: card.houseType, MJ: `${card.area}m²`, JE: `${card.price}万` } }
      : { client: { name: card.customerName, HX, MJ: `${MJ}m²`, JE: `${JE}万` } }
  return { invite: card.invite, ...offer, user: { id, nickname, avatar } }
}

const attachments: Record<string, (words: string[], from: User) => ImPayload> = {
  image: ([url]) => ({ url }),
  video: ([clip]) => ({ video: { url: `${clip}.mp4` }, thumbnail: { url: `${clip}.jpg` } }),
  audio: () => ({ url: 'seed/voice.wav', duration: 3000 }),
  order: ([number, goods, price]) => ({ number, goods, price }),
  invit: ([brings], from) => invitation(brings!, from),
}

const nextId = sequence(1)
const called = (name = '') => people.find(({ card_name }) => card_name === name)!

for (const section of readFileSync(new URL('./imCloud.txt', import.meta.url), 'utf8')
  .split(/^# /m)
  .slice(1)) {
  const [head = '', ...lines] = section.trim().split('\n')
  const [first, second] = head.split(' ')
  // Groups are looked up first, so a group wins over a person of the same name.
  const group = groups.find(({ name }) => name === second)
  const target: ImTarget = group
    ? { scene: 'group', id: group.uuid }
    : { scene: 'private', id: String(called(second).id) }
  const talk = talkOf(String(called(first).id), target)!
  for (const line of lines) {
    // The type is optional: `2 NAME hello` is a text, `2 NAME <image> a.svg` an image. A blank
    // line between messages doesn't match, and the import fails on it.
    const [, hours, name, type = 'text', text = ''] = /^(\S+) (\S+) (?:<(\w+)> ?)?(.*)$/.exec(line)!
    const from = called(name)
    const draft = {
      messageId: `sample-${nextId()}`,
      type,
      payload: attachments[type]?.(text.split(' '), from) ?? { text },
    }
    const { timestamp } = addCloudMessage(
      talk,
      String(from.id),
      draft,
      Math.round(Date.now() - Number(hours) * 3_600_000),
    )
    // Only the last hour's messages are still unread.
    for (const id of Number(hours) >= 1 ? membersOf(talk) : [String(from.id)]) sideOf(talk, id).read = timestamp
  }
}

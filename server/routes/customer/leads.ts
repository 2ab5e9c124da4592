/** Users who have shown interest in an agent's listings. */
import * as broker from '../../../src/api/broker'
import { leadStatus } from '../../../src/model/customer'
import { answer, refuse } from '../../answers'
import { leads } from '../../data/customers'
import { showLead } from '../../data/customerViews'
import { isBy } from '../../data/ownRights'
import type { User } from '../../data/people'
import { apart } from '../../data/relations'
import { isKeeper } from '../../data/roomRights'
import { findRoom, rowOf } from '../../data/rooms'
import type { Room } from '../../data/roomTypes'
import { roomCard } from '../../data/roomViews'
import { find, stamp } from '../../data/seed'
import { entryOf } from '../../json'
import { done, ok, paged } from '../../lists'

const tabs: Record<string, (room: Room) => boolean> = {
  1: ({ LRLX, JYLX }) => LRLX === '住宅' && JYLX === '出售',
  2: ({ LRLX, JYLX }) => LRLX === '住宅' && JYLX === '出租',
  3: ({ LRLX }) => LRLX !== '住宅',
  // Actions on projects don't create leads.
  4: () => false,
}

/** The listing with the latest lead comes first. */
answer(broker.clientActionList, (ask) => {
  const me = ask.user()
  const onTab = entryOf(tabs, ask.text('room_type')) ?? (() => true)
  // Agents aren't their own leads.
  const heard = leads.filter((action) => !isBy(me, action) && !apart(me, { id: action.by }))
  const groups = [...new Set(heard.map(({ room }) => room))]
    .flatMap((id) => findRoom(id) ?? [])
    .filter((room) => isKeeper(me, rowOf(room)) && onTab(room))
    .map((room) => ({
      house: { uuid: room.uuid, hand_house: roomCard(room, me) },
      userList: heard.filter((action) => action.room === room.id).map(showLead),
    }))
    .filter(({ house: { hand_house }, userList }) =>
      [hand_house.name, hand_house.room?.LPMC, ...userList.map(({ user }) => user.nickname)]
        .join(' ')
        .includes(ask.text('search')),
    )
  return paged(ask, groups)
})

const NEW_CONTACTS_A_DAY = 5
const contacts = new Map<number, { day: string; users: Set<number> }>()

function contactedToday({ id }: User): Set<number> {
  const day = stamp().slice(0, 10)
  if (contacts.get(id)?.day !== day) contacts.set(id, { day, users: new Set() })
  return contacts.get(id)!.users
}
const mayContact = (me: User, user: number) =>
  contactedToday(me).has(user) || contactedToday(me).size < NEW_CONTACTS_A_DAY

answer(broker.userContactLimit, (ask) => ok(mayContact(ask.user(), ask.number('contact_uid'))))
answer(broker.updataClientStatus, (ask) => {
  const me = ask.user()
  const lead = find(leads, ask.text('id')) ?? refuse(404, '客源不存在')
  const room = findRoom(lead.room)
  if (!room || !isKeeper(me, rowOf(room))) refuse(403, '只能联系自己房源的客源')
  if (lead.status) return done
  if (!mayContact(me, lead.by)) refuse(422, '今日沟通已上限')
  contactedToday(me).add(lead.by)
  lead.status = leadStatus.contacted
  return done
})

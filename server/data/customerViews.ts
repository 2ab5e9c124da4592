/** Customers, viewings, leads, cooperations and contracts as the app sees them. */
import {
  cooperationStatus,
  type ClientCooperation,
  type Contract,
  type Customer,
  type CustomerCooperation,
  type Lead,
  type RoomCooperation,
  type Viewing,
} from '../../src/model/customer'
import { listingStatus } from '../../src/model/room'
import type { Agency } from '../../src/model/user'
import { agencyOf, memberOf } from './agencies'
import { contactById, personById, agencyFor, businessCard, showMember } from './agencyViews'
import { pairsOf, shareOf } from './cooperations'
import { userOf, type Viewer } from './people'
import { blocks } from './relations'
import { findRow } from './rooms'
import { roomCard, showRow } from './roomViews'
import { same, stamp } from './seed'
import type { StoredLead, Client, Deal, Invitation, Watch } from './customerTypes'
import { findClient, hasDeal, invitations, isAccepted, viewings } from './customers'
import { isParty, mayRead, worksWith } from './customerRights'

export function showClient(client: Client, me: Viewer): Customer {
  const { notes, touched_at: _at, agency: _agency, phone, from, group, DKQK, ...record } = client
  const follow = notes.map(({ by, ...note }) => ({ ...note, name: personById(by).nickname }))
  const arranged = viewings.filter((one) => one.client === client.id)
  // A viewing counts once its time has come.
  const watch = arranged.filter(({ DKRQ }) => DKRQ <= stamp()).map(({ created_at }) => ({ created_at }))
  return {
    ...record,
    ...(worksWith(me, client) && { phone }),
    // Outsiders get these only while they cooperate for the customer.
    ...(mayRead(client, me) && { from, group, DKQK, follow, watch: watch.toReversed() }),
    user: client.with_user ? contactById(client.with_user) : undefined,
    flag: Number(hasDeal(client)),
    last_record: Number(notes.length + arranged.length > 0),
  }
}

const keeperCard = (user: number, agency: unknown, me: Viewer) => {
  const member = memberOf({ id: user }, agency)
  return member && { ...showMember(member, me), mechanism_name: agencyOf(agency)?.mechanism_name }
}

export function showViewing({ client, by, row, ...watch }: Watch, me: Viewer): Viewing {
  const entry = findRow(row)
  const customer = findClient(client)!
  const { id, name, phone } = showClient(customer, me)
  const agency = [customer.agency, entry?.agency].find((id) => memberOf({ id: by }, id))
  const { mechanism_name, PPMC }: Partial<Agency> = agency ? agencyFor(agencyOf(agency)!, me) : {}
  return {
    ...watch,
    room: entry?.room && roomCard(entry.room, me),
    client: { id, name, phone },
    user: {
      // Agents who have left the agency show no phone number.
      ...(mayRead(customer, userOf(by)) ? contactById : personById)(by),
      mechanism: { PPMC },
      mechanismWithUser: { ...businessCard(memberOf({ id: by }, agency)), mechanism_name },
    },
  }
}

/** Buyers read this, so it never names the customer. */
export const publicFeedback = (row: unknown, me: Viewer) =>
  viewings
    .filter((watch) => same(watch.row, row) && watch.DWZS === '是' && watch.describe && !blocks.has(me, watch.by))
    .map((watch) => ({
      id: watch.id,
      user: { nickname: personById(watch.by).nickname, user: personById(watch.by) },
      info: watch.describe,
      created_at: watch.created_at,
    }))

export const showLead = ({ by, room: _, ...action }: StoredLead): Lead => ({ ...action, user: personById(by) })

export function showRoomCooperation(invitation: Invitation, me: Viewer): RoomCooperation {
  const { room, keeper } = findRow(invitation.rooms[0])!
  const { accepted } = invitation
  const own = accepted.find(({ by }) => by === me?.id) ?? accepted[0]
  return {
    uuid: invitation.uuid,
    status: invitation.status,
    ZLYJ: invitation.ZLYJ,
    created_at: invitation.created_at,
    form: personById(invitation.from),
    to: own && personById(own.by),
    // Names the agent who looks after the listing now, since the agent who entered it may have left.
    room: { ...roomCard(room!, me), with_user: keeper },
    client: invitation.clients.flatMap((id) => {
      const client = findClient(id)
      const status = Number(accepted.some((pair) => pair.client === id))
      return client ? [{ client_id: id, status, client: showClient(client, me) }] : []
    }),
  }
}

export function showClientCooperation(invitation: Invitation, me: Viewer): ClientCooperation {
  const { client, room: _, ...common } = showRoomCooperation(invitation, me)
  // An invitation may contain listings that don't concern the viewer.
  const own = pairsOf(invitation).filter((pair) => isParty(me, pair))
  const begun = own.filter((pair) => isAccepted(invitation, pair))
  return {
    ...common,
    client: client[0]!.client,
    room: (begun.length ? begun : own).flatMap(({ row }) => {
      const room = findRow(row)?.room
      return room ? [{ ershoufang: roomCard(room, me) }] : []
    }),
  }
}

const manage = (user: number, agency: unknown, me: Viewer) => {
  const member = keeperCard(user, agency, me)
  return { machanism_user: member ? { XM: member.XM, LXDH: member.LXDH } : {} }
}

export function showDeal({ by, agency, row, client, earners: _, ...deal }: Deal, me: Viewer): Contract {
  const entry = row === undefined ? undefined : findRow(row)
  const customer = client === undefined ? undefined : findClient(client)
  // After the signer has left the agency, only its members and the signer see the signer's real name.
  const { card_name, nickname } = userOf(by)!
  const isKnown = me?.id === by || !!memberOf(me, agency)
  const signer = keeperCard(by, agency, me) ?? { XM: (isKnown && card_name) || nickname }
  return {
    ...(deal as Contract),
    machanism: { ...signer, machanism_name: agencyOf(agency)?.mechanism_name },
    kyInfo:
      customer && Object.assign(showClient(customer, me), { manage: manage(customer.with_user, customer.agency, me) }),
    roomInfo: entry && Object.assign(showRow(entry, me), { manage: manage(entry.keeper, entry.agency, me) }),
  }
}

export const cooperationRows = (agency: number, me: Viewer): CustomerCooperation[] =>
  invitations
    .filter(({ status }) => status === cooperationStatus.accepted)
    .flatMap((invitation) =>
      invitation.accepted.flatMap(({ row: id, client: customer }) => {
        const entry = findRow(id)
        const client = findClient(customer)
        if (
          !entry?.room ||
          entry.status === listingStatus.deleted ||
          !client ||
          ![entry.agency, client.agency].includes(agency)
        )
          return []
        if (!mayRead(client, me) && !isParty(me, { row: id, client: customer })) return []
        const card = showRow(entry, me)
        const share = me && shareOf(me.id, invitation, { row: id, client: customer })
        return [
          {
            ...card,
            id: `${invitation.uuid}-${id}-${customer}`,
            room_id: id,
            client_id: client.id,
            room: { hand_house: card.hand_house, status: entry.status },
            cooperate_uuid: invitation.uuid,
            cooperate_user: showClient(client, me),
            created_at: invitation.created_at,
            cooperate: { ZLYJ: share ?? invitation.ZLYJ },
            ZLYJ: share ?? '',
          },
        ]
      }),
    )

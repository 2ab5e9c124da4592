/** What follows when a listing, customer, contract or agency ends, or when a member leaves an agency. */
import { contractStatus, customerStatus, cooperationStatus } from '../../src/model/customer'
import { projectStatus } from '../../src/model/project'
import { listingStatus } from '../../src/model/room'
import type { Agency } from '../../src/model/user'
import { agencyOf, isHead, markClosed, members, membersOf } from './agencies'
import type { Member } from './agencyTypes'
import { closeCooperations, partnersIn } from './cooperations'
import { clients, deals, findClient, invitations, isVoid, viewings } from './customers'
import type { Client, Deal, Pair } from './customerTypes'
import { noteDeparture } from './departures'
import { notify } from './events'
import { isPublished, items } from './news'
import { userOf, type User } from './people'
import { estates } from './projects'
import { isKept } from './roomRights'
import { findRow, rows, setStatus } from './rooms'
import type { Row } from './roomTypes'
import { dropFrom, stamp } from './seed'
import { payOutRest } from './wallets'

function endWork(side: Partial<Pair>, keeper: number, reason: string): void {
  const pairs = invitations.flatMap(({ accepted }) => accepted)
  const ended = pairs.filter(({ row, client }) => row === side.row || client === side.client)
  const by = userOf(keeper)
  if (by) for (const partner of partnersIn(ended, by)) notify('cooperation', '终止', partner, by, reason)
  closeCooperations(side, cooperationStatus.ended)
}

export function endListing(row: Row, status: typeof listingStatus.sold | typeof listingStatus.deleted): void {
  setStatus(row, status)
  if (status === listingStatus.sold) closeCooperations({ row: row.id }, cooperationStatus.completed)
  else endWork({ row: row.id }, row.keeper, '房源已删除')
}

const HAS_LEFT = '维护人已离开机构'

function releaseListing(row: Row): void {
  endWork({ row: row.id }, row.keeper, HAS_LEFT)
  setStatus(row, listingStatus.toSubmit)
  Object.assign(row, { keeper: 0, economic_man: [], reason: undefined })
}

export function replaceKeeper(row: Row, by: User): void {
  const agents = row.economic_man.flatMap((key) => members.find(({ uuid }) => uuid === key) ?? [])
  if (!row.keeper || !agents.length || agents.some(({ uid }) => uid === row.keeper)) return
  const last = row.keeper
  endWork({ row: row.id }, last, '房源已移交同事')
  row.keeper = agents[0]!.uid
  for (const uid of [row.keeper, last]) notify('listingHandover', row, by, uid)
}

function releaseCustomer(client: Client): void {
  endWork({ client: client.id }, client.with_user, HAS_LEFT)
  Object.assign(client, { with_user: 0, status: customerStatus.inPool, touched_at: stamp() })
}

export function endCustomer(client: Client): void {
  endWork({ client: client.id }, client.with_user, '客源已删除')
  dropFrom(viewings, (watch) => watch.client === client.id)
  dropFrom(clients, (other) => other === client)
}

export function endDeal(deal: Deal): void {
  deal.status = contractStatus.void
  const row = findRow(deal.row)
  if (row?.status !== listingStatus.sold || deals.some((other) => other.row === row.id && !isVoid(other))) return
  if (isKept(row)) setStatus(row, listingStatus.offShelf)
  else releaseListing(row)
}

/** Hands over what the member has looked after. */
export function endMembership(member: Member): void {
  const { uid, uuid, mechanism_id } = member
  dropFrom(members, (other) => other === member)
  noteDeparture(uid, `agency ${mechanism_id}`)
  const heir = membersOf({ id: mechanism_id }).find((other) => isHead({ id: other.uid }, mechanism_id))?.uid
  for (const row of rows.filter(({ agency }) => agency === mechanism_id)) {
    row.economic_man = row.economic_man.filter((agent) => agent !== uuid)
    if (row.keeper !== uid || row.status > listingStatus.offShelf) continue
    // A project goes to a head of the agency and not to the pool, since the app offers no way to take a project from
    // the pool.
    if (row.project && heir) row.keeper = heir
    else releaseListing(row)
  }
  clients.filter((client) => client.agency === mechanism_id && client.with_user === uid).forEach(releaseCustomer)
  // Customers see the agent's name on their coming viewings, so these need a new agent.
  for (const watch of viewings) {
    const client = watch.by === uid && watch.DKRQ > stamp() && findClient(watch.client)
    if (client && client.agency === mechanism_id) watch.by = client.with_user || (heir ?? uid)
  }

  // The agency's homepage must not show what the former member publishes from now on. So the member's drafts and
  // scheduled items no longer belong to the agency.
  for (const item of items)
    if (item.agency === mechanism_id && item.by === uid && !isPublished(item)) item.agency = undefined

  const agency = agencyOf(mechanism_id)
  if (heir && agency?.with_user === uid) agency.with_user = heir
  // If the agency's operator (运营人) leaves, a head of the agency takes over this role. Otherwise the SMS code for
  // closing the agency would still go to the operator who has left.
  const { card_name: operator_name, phone: operator_phone } = userOf(heir) ?? {}
  if (operator_phone && agency?.operator_phone === userOf(uid)?.phone)
    Object.assign(agency!, {
      operator_name,
      operator_phone,
      operate_card: '',
      operator_card_front: '',
      operator_card_reverse: '',
    })
  for (const project of estates.filter((one) => one.with_mechanism === mechanism_id)) {
    project.advisers = project.advisers.filter(({ user }) => user !== uid)
    for (const unit of project.recommend ?? [])
      if (unit.mechanism_with_user_id === uid) unit.mechanism_with_user_id = undefined
    if (heir && project.with_user === uid) project.with_user = heir
  }
}

export function endAgency(agency: Agency): void {
  payOutRest(agency.uuid, agency.bank_num)
  const projects = estates.filter((one) => one.with_mechanism === agency.id && one.fresh)
  for (const project of projects) project.status = projectStatus.draft
  // Other agencies may sell its projects, too.
  const isOffered = ({ agency: seller, project }: Row) =>
    seller === agency.id || projects.some((one) => one === project)
  for (const row of rows)
    if (row.status !== listingStatus.deleted && isOffered(row)) endListing(row, listingStatus.deleted)
  clients.filter((client) => client.agency === agency.id).forEach(endCustomer)
  membersOf(agency).forEach(endMembership)
  markClosed(agency)
}

/** An agency's customers: their lists, records and follow-ups. */
import * as broker from '../../../src/api/broker'
import * as mechanism from '../../../src/api/mechanism'
import * as user from '../../../src/api/user'
import { customerStatus, type Customer, type Demand } from '../../../src/model/customer'
import type { CustomerOrder } from '../../../src/model/sortOrders'
import { demandFields } from '../../../src/tables/demandFields'
import { customerLists } from '../../../src/tables/dictionary/customer'
import { phoneOf } from '../../../src/utils/written'
import { answer, refuse, type Ask } from '../../answers'
import { agencyOf, memberOf } from '../../data/agencies'
import { memberFor, contactById } from '../../data/agencyViews'
import { keepersOf, shareOf } from '../../data/cooperations'
import {
  addClient,
  addNote,
  changeClient,
  clients,
  findClient,
  findInvitation,
  hasDeal,
  viewings,
  type ClientFields,
} from '../../data/customers'
import { isParty, worksWith } from '../../data/customerRights'
import type { Client } from '../../data/customerTypes'
import { cooperationRows, showClient } from '../../data/customerViews'
import { endCustomer } from '../../data/endings'
import { same, stamp } from '../../data/seed'
import { roomKinds } from '../../data/roomTypes'
import { each, list, oneOf, record, textUpTo } from '../../fields'
import { actingAgency } from '../../identity'
import { entryOf } from '../../json'
import { done, ok, paged } from '../../lists'
import { needClient, ownClient, servedClient } from './access'
import { fromFlatForm } from './flatEntry'

// Pools

const tabs: Record<string, (demand: Demand) => boolean> = {
  1: ({ GMLX, FWLX }) => GMLX === '买二手' && FWLX === '住宅',
  2: ({ GMLX, FWLX }) => GMLX === '租赁' && FWLX === '住宅',
  3: ({ FWLX }) => FWLX !== '住宅',
  4: ({ GMLX }) => GMLX === '买新房',
}

function fits(ask: Ask, client: Client): boolean {
  const [score, group, flag] = ['score', 'user_levele', 'flag'].map((name) => ask.text(name))
  const onTab = entryOf(tabs, ask.text('room_type'))
  // Searching must not reveal a phone number that the caller may not see.
  const searched = [client.name, worksWith(ask.me, client) ? client.phone : '', ...client.demand.map(({ XQ }) => XQ)]
  return (
    (ask.number('status') === customerStatus.inPool) === !client.with_user &&
    (!onTab || client.demand.some(onTab)) &&
    (!score || same(client.score, score)) &&
    (!group || client.group === customerLists.customerGroup[Number(group) - 1]?.value) &&
    (!flag || same(Number(hasDeal(client)), flag)) &&
    searched.join(' ').includes(phoneOf(ask.text('search') || ask.text('name')))
  )
}

type Order = (a: Client, b: Client) => number
const orders: Record<CustomerOrder, Order> = {
  0: (a, b) => b.touched_at.localeCompare(a.touched_at),
  1: (a, b) => a.touched_at.localeCompare(b.touched_at),
  2: (a, b) => b.created_at.localeCompare(a.created_at),
  3: (a, b) => a.created_at.localeCompare(b.created_at),
}

/** `cooperate`: 1 returns cooperations instead of customers, 0 returns only customers without a cooperation. Without
 *  `cooperate`, customers with a cooperation are returned, too. */
answer([broker.clientList, user.mechanismList], (ask) => {
  const me = ask.user()
  const agency = agencyOf(ask.text('id'))
  if (!agency || !memberOf(me, agency.id)) return paged(ask, [])
  const [keeper, row, cooperate] = ['user', 'room_id', 'cooperate'].map((name) => ask.text(name))
  const order = entryOf(orders, ask.text('sort_type')) ?? (() => 0)
  const cooperations = cooperate ? cooperationRows(agency.id, me) : []

  if (cooperate === '1') {
    const customerOf = ({ client_id }: (typeof cooperations)[0]) => findClient(client_id)!
    const pairOf = ({ room_id, client_id }: (typeof cooperations)[0]) => ({
      row: Number(room_id),
      client: Number(client_id),
    })
    const pairs = cooperations.filter(
      (one) =>
        isParty(me, pairOf(one)) &&
        (!row || same(one.room_id, row)) &&
        (!keeper || keepersOf(pairOf(one)).includes(Number(keeper))) &&
        fits(ask, customerOf(one)),
    )
    // Here `ZLYJ` is the commission share of the customer's agent, not of the caller. The page that sends `room_id`
    // shows it: there the user chooses the customer of a contract.
    if (row)
      for (const one of pairs)
        one.ZLYJ = shareOf(customerOf(one).with_user, findInvitation(one.cooperate_uuid!)!, pairOf(one)) ?? ''
    return paged(ask, pairs.sort((a, b) => order(customerOf(a), customerOf(b))) as unknown as Customer[])
  }
  const found = clients.filter(
    (client) =>
      client.agency === agency.id &&
      (!keeper || same(client.with_user, keeper)) &&
      !cooperations.some(({ client_id }) => client_id === client.id) &&
      fits(ask, client),
  )
  return paged(ask, found.sort(order), (client) => showClient(client, me))
})

// Records

answer([user.clientID, broker.clientInfo], (ask) => {
  const client = needClient(ask, ask.text('client'))
  const keeper = memberOf({ id: client.with_user }, client.agency)
  const { XM, LXDH, role } = (keeper && memberFor(keeper, ask.me)) ?? {}
  return {
    ...ok(showClient(client, ask.me)),
    manage_user: keeper && { XM, LXDH, role, u_number: contactById(keeper.uid).u_number },
    last_time: { created_at: client.touched_at },
  }
})

const purposes = ['买二手', '租赁', '买新房'] as const
answer(user.clientCreate, () => ok({ way: [...purposes], type: [...roomKinds] }))

const shortText = textUpTo(200)
const customerFields = record({
  ...each(shortText, 'name', 'phone', 'from', 'group', 'DKQK'),
  sex: oneOf('男', '女'),
  score: oneOf(0, 1, 2, 3),
  demand: list(
    record({
      ...each(shortText, ...demandFields.map(({ key }) => key)),
      GMLX: oneOf(...purposes),
      FWLX: oneOf(...roomKinds),
    }),
  ),
})

function checkedCustomer(ask: Ask, agency: number, stored?: Client): ClientFields {
  const sent = customerFields(ask.arg.way === undefined ? ask.arg : fromFlatForm(ask))
  const { name = '', phone = '', sex = '男', score = 0, from, group, DKQK, demand = [] } = { ...stored, ...sent }
  const others = clients.filter((client) => client.agency === agency && client !== stored)
  if (!name.trim()) refuse(422, '请输入客户姓名')
  if (!/^1\d{10}$/.test(phone)) refuse(422, '请输入正确的手机号码')
  if (phone === ask.user().phone) refuse(422, '不可将自己作为客户')
  if (others.some((client) => client.phone === phone)) refuse(422, '该客户已在机构客源中')
  if (!demand.length || demand.some(({ GMLX, FWLX }) => !GMLX || !FWLX)) refuse(422, '请添加客户需求')
  if (new Set(demand.map(({ GMLX, FWLX }) => `${GMLX}${FWLX}`)).size < demand.length) refuse(422, '需求类型不能重复')
  return { name: name.trim(), phone, sex, score, from, group, DKQK, demand: demand as Demand[] }
}

answer([broker.uploadClient, user.clientEnter], (ask) => {
  const me = ask.user()
  const agency = actingAgency(ask) || refuse(403, '请先切换到机构身份')
  return ok(showClient(addClient(checkedCustomer(ask, agency), me, agency), me))
})
answer(broker.updataClient, (ask) => {
  const client = ownClient(ask, ask.text('id'))
  changeClient(client, checkedCustomer(ask, client.agency, client))
  return done
})
answer(broker.deleteClient, (ask) => {
  endCustomer(ownClient(ask, ask.text('id')))
  return done
})
answer([broker.claimClient, broker.updateClaimClient], (ask) => {
  const client = needClient(ask, ask.text('id'))
  if (client.with_user) refuse(422, '该客户已被认领')
  const { id: with_user } = ask.user()
  Object.assign(client, { with_user, status: customerStatus.kept, touched_at: stamp() })
  // The customer sees the agent's name on future viewings, so the new agent takes them over.
  for (const watch of viewings) if (watch.client === client.id && watch.DKRQ > stamp()) watch.by = with_user
  return done
})
answer(broker.updateClientRecording, (ask) => {
  needClient(ask, ask.text('machanism_client_id'))
  return done
})
answer(mechanism.writeFollow, (ask) => {
  const client = servedClient(ask, ask.text('client'))
  const content = shortText(ask.text('content')).trim()
  if (!content) refuse(422, '跟进信息不能为空')
  addNote(client, ask.user(), content)
  return done
})

/** Customers, viewings, cooperations and deals of the agents. */
import * as broker from '../../../src/api/broker'
import * as mechanism from '../../../src/api/mechanism'
import * as room from '../../../src/api/room'
import * as user from '../../../src/api/user'
import type { Customer, Performance } from '../../../src/model/customer'
import { customerLists } from '../../../src/tables/dictionary/customer'
import { answer, refuse, type Ask } from '../../answers'
import { agencyOf, memberOf, membersOf, showMember } from '../../data/agencies'
import {
  actions,
  addClient,
  addNote,
  addViewing,
  changeClient,
  clients,
  cooperationRows,
  deals,
  findClient,
  findDeal,
  findWatch,
  showClient,
  showDeal,
  showLead,
  showViewing,
  viewings,
  type Client,
  type Deal,
} from '../../data/customers'
import type { User } from '../../data/people'
import { rooms, rowOf, showRow } from '../../data/rooms'
import { find, same, stamp } from '../../data/seed'
import { each, list, number, oneOf, record, text, textOrNumber, textOrTexts } from '../../fields'
import { listOf, recordOf } from '../../json'
import { done, ok, paged } from '../../lists'
import { isHead, needRow } from '../listing/listings'
import { actingAgency } from '../../identity'
import { needRoom } from '../house/rooms'

// Customers

const needClient = (ask: Ask, id: unknown): Client => {
  const client = findClient(id) ?? refuse(404, '客户不存在或已删除')
  if (!memberOf(ask.user(), client.agency)) refuse(403, '只能查看本机构的客户')
  return client
}
const ownClient = (ask: Ask, id: unknown): Client => {
  const client = needClient(ask, id)
  const role = memberOf(ask.user(), client.agency)!.role
  return client.with_user === ask.user().id || role === 'G' ? client : refuse(403, '只有维护人可以操作该客户')
}

const kinds: Record<string, (client: Client) => boolean> = {
  1: ({ demand }) => demand.some(({ GMLX, FWLX }) => GMLX === '买二手' && FWLX === '住宅'),
  2: ({ demand }) => demand.some(({ GMLX, FWLX }) => GMLX === '租赁' && FWLX === '住宅'),
  3: ({ demand }) => demand.some(({ FWLX }) => FWLX !== '住宅'),
  4: ({ demand }) => demand.some(({ GMLX }) => GMLX === '买新房'),
}
const groups = ['', '优质客户', '一般客户', '其他客户']

answer(broker.clientList, (ask) => {
  const me = ask.user()
  const agency = agencyOf(ask.text('id'))
  if (!agency || !memberOf(me, agency.id)) return paged(ask, [])
  if (ask.text('cooperate') === '1') return paged(ask, cooperationRows(agency.id, me) as unknown as Customer[])
  const words = ask.text('search') || ask.text('name')
  const [type, keeper, score, group] = ['room_type', 'user', 'score', 'user_levele'].map((name) => ask.text(name))
  const list = clients.filter(
    (client) =>
      client.agency === agency.id &&
      (ask.text('status') === '2' ? !client.with_user : !!client.with_user) &&
      (!keeper || same(client.with_user, keeper)) &&
      (!kinds[type!] || kinds[type!]!(client)) &&
      (!score || String(client.score) === score) &&
      (!group || client.group === groups[Number(group)]) &&
      [client.name, client.phone, ...client.demand.map(({ XQ }) => XQ)].join(' ').includes(words),
  )
  return paged(ask, list, showClient)
})

answer(broker.clientInfo, (ask) => {
  const client = needClient(ask, ask.text('id'))
  const member = memberOf({ id: client.with_user }, client.agency)
  const card = member && showMember(member)
  return {
    ...ok(showClient(client)),
    manage_user: card && { ...card, u_number: card.user.u_number },
    last_time: { created_at: client.touched_at },
  }
})

answer(user.clientCreate, () =>
  ok({
    way: customerLists.entrustList.flatMap(({ children = [] }) => children.map(({ name }) => name)),
    type: ['买二手', '租赁', '买新房'],
  }),
)

const customerOf = (ask: Ask) =>
  ask.fields({
    ...each(text, 'name', 'phone', 'from', 'group', 'DKQK'),
    sex: oneOf('男', '女'),
    score: number,
    demand: list((demand) => record({ ...each(textOrNumber, ...Object.keys(recordOf(demand))), GMLX: text })(demand)),
  }) as Customer

const isPhone = (phone: string) => /^1\d{10}$/.test(phone)
function complete(values: Partial<Customer>) {
  if (!values.name?.trim()) refuse(422, '请输入客户姓名')
  if (!isPhone(String(values.phone ?? ''))) refuse(422, '请输入正确的手机号码')
  const demands = (values.demand ?? []).map(({ GMLX, FWLX }) => GMLX + FWLX)
  if (!demands.length) refuse(422, '请添加客户需求')
  if (new Set(demands).size < demands.length) refuse(422, '需求类型不能重复')
}
answer(broker.uploadClient, (ask) => {
  const me = ask.user()
  const agency = actingAgency(ask)
  if (!agency) refuse(403, '请先切换到机构身份')
  const values = customerOf(ask)
  complete(values)
  if (clients.some((client) => client.agency === agency && client.phone === String(values.phone)))
    refuse(422, '该客户已在机构客源中')
  return ok(showClient(addClient(values, me, agency)))
})
answer(broker.updataClient, (ask) => {
  const client = ownClient(ask, ask.text('id'))
  const values = customerOf(ask)
  complete({ ...client, ...values })
  changeClient(client, values)
  return done
})
answer(broker.deleteClient, (ask) => {
  clients.splice(clients.indexOf(ownClient(ask, ask.text('id'))), 1)
  return done
})
answer(broker.claimClient, (ask) => {
  const client = needClient(ask, ask.text('id'))
  if (client.with_user) refuse(422, '该客户已被认领')
  Object.assign(client, { with_user: ask.user().id, status: 1, touched_at: stamp() })
  return done
})
answer(broker.updateClientRecording, (ask) => {
  needClient(ask, ask.text('machanism_client_id'))
  return done
})
answer(mechanism.writeFollow, (ask) => {
  const client = needClient(ask, ask.text('client'))
  const content = ask.text('content').trim()
  if (!content) refuse(422, '跟进信息不能为空')
  addNote(client, ask.user(), content)
  return done
})

// Leads

answer(broker.clientActionList, (ask) => {
  const me = ask.user()
  const homes = rooms.filter((one) => rowOf(one).keeper === me.id)
  const list = homes.flatMap((one) => {
    const userList = actions.filter(({ room: on }) => on === one.id).map(showLead)
    return userList.length
      ? [{ house: { uuid: one.uuid, hand_house: showRow(rowOf(one), me).hand_house }, userList }]
      : []
  })
  return paged(ask, list)
})
/** A lead may be spoken to a few times a day. */
const talks = new Map<string, number>()
const talk = (me: User, lead: string) => `${me.id} ${lead} ${stamp().slice(0, 10)}`
answer(broker.userContactLimit, (ask) => ok((talks.get(talk(ask.user(), ask.text('contact_uid'))) ?? 0) < 3))
answer(broker.updataClientStatus, (ask) => {
  const me = ask.user()
  const lead = find(actions, ask.text('id')) ?? refuse(404, '客源不存在')
  if (rowOf(needRoom(lead.room)).keeper !== me.id) refuse(403, '只能联系自己房源的客源')
  const key = talk(me, String(lead.by))
  talks.set(key, (talks.get(key) ?? 0) + 1)
  lead.status = 1
  return done
})

// Viewings

const jsonText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(listOf(value)))

answer(room.uploadClientWatch, (ask) => {
  const me = ask.user()
  const client = needClient(ask, ask.text('client'))
  const chosen = listOf(ask.arg.DKFY).map((id) => needRow(id))
  if (!chosen.length) refuse(422, '请选择带看房源')
  if (!ask.text('DKRQ')) refuse(422, '请选择带看时间')
  return ok(
    chosen.map(
      (row) =>
        addViewing({
          client: client.id,
          by: me.id,
          row: row.id,
          DKFY: chosen.map(({ id }) => id),
          DKRQ: ask.text('DKRQ'),
          DKLX: ask.text('DKLX'),
          DKHX: '[]',
          DKFK: jsonText(ask.arg.DKFK ?? ''),
          BMYYY: '',
          DWZS: '',
          describe: ask.text('describe'),
          address: ask.text('address'),
          lng: ask.text('lng'),
          lat: ask.text('lat'),
          status: 1,
        }).id,
    ),
  )
})
answer(room.lookRecordList, (ask) => {
  const client = needClient(ask, ask.text('client_id'))
  return paged(
    ask,
    viewings.filter((watch) => watch.client === client.id),
    (watch) => showViewing(watch, ask.me),
  )
})
const needWatch = (ask: Ask) => {
  const watch = findWatch(ask.text('id')) ?? refuse(404, '带看记录已删除')
  needClient(ask, watch.client)
  return watch
}
answer(room.getClientWatchDetail, (ask) => ok(showViewing(needWatch(ask), ask.me)))
answer(room.clientWatchOperate, (ask: Ask) => {
  const watch = needWatch(ask)
  if (watch.by !== ask.user().id) refuse(403, '只有带看人可以修改')
  if (ask.text('type') === 'delete') {
    viewings.splice(viewings.indexOf(watch), 1)
    return done
  }
  for (const name of ['DKHX', 'DKFK'] as const) if (ask.arg[name] !== undefined) watch[name] = jsonText(ask.arg[name])
  for (const name of ['DKRQ', 'address', 'BMYYY', 'describe'] as const)
    if (ask.arg[name] !== undefined) watch[name] = ask.text(name)
  if (ask.arg.DWZS !== undefined) watch.DWZS = ask.text('DWZS') as '是'
  watch.status = ask.text('status') === '2' ? 2 : 1
  return done
})

// Contracts

/** What can still be changed until a contract is confirmed. */
const dealTerms = {
  ...each(textOrNumber, 'CJZJ', 'CJDJ', 'area', 'YJZE', 'real_kickback', 'FWF', 'real_service_fee', 'lose_efficacy'),
  CJRQ: text,
  HTFJ: textOrTexts,
}

const inMonth = (ask: Ask, date: string) => {
  const month = ask.number('month')
  const [from, to] = [ask.text('start_time'), ask.text('end_time')]
  return (
    (!month || date.slice(0, 7) === stamp(month).slice(0, 7)) &&
    (!from || date >= from) &&
    (!to || date.slice(0, 10) <= to)
  )
}
/** Heads see the agency's contracts, the others their own. */
const seen = (ask: Ask) => {
  const me = ask.user()
  const agency = actingAgency(ask)
  const head = isHead(me, agency)
  return deals.filter((deal) => deal.by === me.id || (head && deal.agency === agency))
}

answer(broker.contractList, (ask) => {
  const [status, flag] = [ask.text('status'), ask.text('type_flag')]
  const list = seen(ask).filter(
    (deal) =>
      inMonth(ask, String(deal.CJRQ)) &&
      (!status || same(deal.status, status)) &&
      (!flag || same(deal.type_flag, flag)) &&
      (deal.room_name ?? '').includes(ask.text('room_name')),
  )
  return paged(ask, list, (deal) => showDeal(deal, ask.me))
})
const needDeal = (ask: Ask, id: string) => {
  const deal = findDeal(id)
  return deal && seen(ask).includes(deal) ? deal : refuse(404, '合同不存在')
}
answer(broker.contractDetail, (ask) => ok(showDeal(needDeal(ask, ask.text('contract_id')), ask.me)))
answer(broker.contractUpdate, (ask) => {
  const deal = needDeal(ask, ask.text('contract_id'))
  if (deal.status !== 1) refuse(422, '合同已确认，不能再更改')
  Object.assign(deal, ask.fields(dealTerms))
  if (ask.arg.ZQ !== undefined) deal.ZQ = jsonText(ask.arg.ZQ ?? [])
  if ([1, 2, 3].includes(ask.number('status'))) deal.status = ask.number('status') as 1
  return done
})

const sum = (list: Deal[], name: 'YJZE' | 'real_kickback' | 'FWF') =>
  list.reduce((total, deal) => total + (Number(deal[name]) || 0), 0)
answer(broker.managementList, (ask) => {
  ask.user()
  const agency = agencyOf(actingAgency(ask))
  const wanted = ask.text('with_user')
  const visible = seen(ask).filter(({ CJRQ }) => inMonth(ask, String(CJRQ)))
  const members = agency ? membersOf(agency).filter(({ uid }) => !wanted || same(uid, wanted)) : []
  const { data } = paged(ask, members, (member): Performance => {
    const own = visible.filter(({ by }) => by === member.uid)
    const { nickname, avatar } = showMember(member).user
    return {
      id: member.id,
      with_user: member.uid,
      XM: member.XM,
      nickName: nickname,
      ZW: member.ZW,
      avata: avatar,
      receivablesTotal: sum(own, 'YJZE'),
      actualPaymentTotal: sum(own, 'real_kickback'),
    }
  })
  return ok({ data })
})
answer(broker.getManagement, (ask) => {
  const wanted = ask.text('with_user')
  const list = seen(ask).filter(({ CJRQ, by }) => inMonth(ask, String(CJRQ)) && (!wanted || same(by, wanted)))
  const valid = list.filter(({ status }) => status !== 3)
  return ok({
    receivablesTotal: sum(valid, 'YJZE'),
    actualPaymentTotal: sum(valid, 'real_kickback'),
    refundTotal: sum(
      list.filter(({ status }) => status === 3),
      'real_kickback',
    ),
    expenditureTotal: Math.round(sum(valid, 'FWF') * 0.3),
    data: paged(ask, valid).data.map(({ type_flag = 1, room_name = '', real_kickback, created_at }) => {
      return { type_flag, room_name, real_kickback: Number(real_kickback) || 0, created_at }
    }),
  })
})

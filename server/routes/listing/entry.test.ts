import { expect, it } from 'vitest'
import * as broker from '../../../src/api/broker'
import * as room from '../../../src/api/room'
import { listingFormOf, payloadOf } from '../../../src/model/listingEntry'
import type { RoomComment } from '../../../src/model/property'
import { commentWriters } from '../../../src/model/room'
import { as } from '../../as'
import { accept, clients, invitations, invite } from '../../data/customers'
import { people } from '../../data/people'
import { estates, questions } from '../../data/projects'
import type { Estate } from '../../data/projectTypes'
import { agencies, members } from '../../data/agencies'
import { homeCommunities } from '../../samples/projectSamples'
import { submissions } from '../../data/roomRecords'
import { rooms, rowOf, rows } from '../../data/rooms'
import type { Room } from '../../data/roomTypes'

const [reader, agent, head, stranger] = [as(1), as(2, '安居置业'), as(3, '安居置业'), as(4)]
const agentId = people[1]!.id
const isAgents = (one: Room) => rowOf(one).keeper === agentId && rowOf(one).status === 5
const home = rooms.find((one) => isAgents(one) && one.LRLX === '住宅' && one.JYLX === '出售')!
const read = async (uuid: string, who = head) => (await who(broker.ershoufangRoom, { ershoufang: uuid })).body
const edit = (one: Room, changes: object, who = head) =>
  who(room.SecondRoomEdit, { id: one.uuid, room: {}, info: {}, rent: {}, ...changes })
const asText = (form: object) =>
  Object.fromEntries(Object.entries(form).map(([name, value]) => [name, JSON.stringify(value).replaceAll('"', '')]))

it.each(['住宅', '商铺', '写字楼'].flatMap((kind) => ['出售', '出租'].map((trade) => [kind, trade])))(
  'a copy of a %s %s has every value of the first',
  async (LRLX, JYLX) => {
    const first = rooms.find(
      (one) => one.LRLX === LRLX && one.JYLX === JYLX && one.with_mechanism && rowOf(one).status === 5,
    )!
    const form = listingFormOf((await read(first.uuid)).data)
    const { body } = await head(room.uploadRoomErshoufang, {
      roomType: first.LRLX,
      room: { ...payloadOf(form), hots: 99, JUNK: 'x' },
    })
    const copy = (await read(body.data.uuid)).data
    expect(asText(listingFormOf(copy))).toEqual(asText(form))
    expect(copy).toMatchObject({ status: 1, hots: 0 })
    expect(JSON.stringify(copy)).not.toContain('JUNK')
  },
)

it('checks price, area, listing code and the kind of agency', async () => {
  const whole = payloadOf(listingFormOf((await read(home.uuid)).data))
  const enter = async (change: object, who = agent) =>
    (await who(room.uploadRoomErshoufang, { roomType: '住宅', room: { ...whole, ...change } })).body.message
  expect(await enter({ SJ: '0' })).toBe('请输入售价')
  expect(await enter({ MJ: null })).toBe('请输入面积')
  expect(await enter({ YFYM: ' ' })).toBe('请输入房源编码')
  expect(await enter({ YFYM: '' }, reader)).toBe('success')
  const press = agencies.find(({ mechanism_type }) => mechanism_type === '资讯传媒')!
  const { uid } = members.find(({ mechanism_id }) => mechanism_id === press.id)!
  expect(await enter({}, as(people.findIndex(({ id }) => id === uid) + 1, press.PPMC))).toBe('当前机构类型不能发布房源')
})

it('lets only the agent in charge and the heads change a listing, its review and its comment rules', async () => {
  const others = rooms.find(
    (one) =>
      one.with_mechanism === home.with_mechanism && rowOf(one).keeper && !isAgents(one) && rowOf(one).status === 5,
  )!
  const { id } = rowOf(others)
  for (const [who, status] of [
    [agent, 403],
    [reader, 403],
    [head, 200],
  ] as const) {
    expect((await read(others.uuid, who)).sales.editable).toBe(status === 200)
    expect((await edit(others, {}, who)).status).toBe(status)
    expect((await who(room.commentCreate, { sales_center_id: id, selling_points: '好' })).status).toBe(status)
    expect((await who(broker.roomForbiddenCreate, { with_center: id, forbidden_words: [] })).status).toBe(status)
  }
})

it('makes the first of a listing’s agents responsible if the former one is no longer among them', async () => {
  const row = rowOf(rooms.find((one) => isAgents(one) && one !== home)!)
  const [own, other, third] = ['林晓雯', '庄永辉', '贺佳宁'].map((name) => members.find(({ XM }) => XM === name)!)
  const cooperating = () => invitations.filter(({ accepted }) => accepted.some((pair) => pair.row === row.id)).length
  const client = clients.find(({ with_user }) => with_user === other!.uid)!
  accept(
    invite({ side: 'room', from: agentId, rooms: [row.id], clients: [client.id] }),
    { row: row.id, client: client.id },
    other!.uid,
  )
  const keeperAmong = async (...agents: (typeof own)[]) => {
    await edit(row.room!, { economic_man: agents.map((one) => one!.uuid) })
    return row.keeper
  }
  expect([await keeperAmong(other, own), await keeperAmong(), cooperating()]).toEqual([agentId, agentId, 1])
  await agent(room.commentCreate, { sales_center_id: row.id, selling_points: '采光好' })
  expect([await keeperAmong(other, third), cooperating()]).toEqual([other!.uid, 0])
  const { data: review } = (await agent(room.commentDetail, { sales_center_comment_id: row.id })).body
  expect(review!.userInfo!.user.id).toBe(other!.uid)
  expect((await edit(row.room!, {}, agent)).status).toBe(403)
  // The agent in charge of a sold listing can be changed, too: its contract may fall through.
  row.status = 7
  expect(await keeperAmong(own)).toBe(agentId)
})

it('takes 100 uploaded photos, but none from another host', async () => {
  const photos = Array.from({ length: 100 }, (_, at) => `1002/room/${at}.jpg`)
  const enter = async (name: string, keys: string[]) => {
    const { status } = await edit(home, { room: { [name]: keys.join('|-=-|') } })
    return status === 200 ? home[name] : status
  }
  for (const name of ['cover', 'SNT', 'HXT', 'SWT', 'WYDZ'])
    expect(await enter(name, [photos[0]!, '//spy.test/1.png'])).toBe(422)
  const onOtherHost = photos.map((key) => `https://api.test/oss/${key}`)
  expect(await enter('SNT', photos)).toBe(photos.join('|-=-|'))
  expect(await enter('SNT', onOtherHost)).toBe(photos.map((key) => `/oss/${key}`).join('|-=-|'))
})

it('stores an edit completely or not at all, and sends a refused listing to review again', async () => {
  const { SJ } = home
  expect((await edit(home, { room: { SJ: '' } })).status).toBe(422)
  expect((await edit(home, { room: { SJ: '1' }, economic_man: ['stranger'] })).status).toBe(422)
  expect(home.SJ).toBe(SJ)

  const shop = rooms.find(
    (one) => one.LRLX === '商铺' && one.JYLX === '出售' && one.with_mechanism && rowOf(one).keeper,
  )!
  rowOf(shop).status = 0
  await edit(shop, { room: { name: '新标题', SJ_price: '150', MJ: '75' }, info: { YCJJ: '90', FBDJRQ: '2020-01-02' } })
  expect((await read(shop.uuid)).data).toMatchObject({
    name: '新标题',
    status: 1,
    business: { business_info: { DJ_price: 20_000, YCJJ: '90', FBDJRQ: '2020-01-02' } },
  })
})

it('stores all fields of the short form', async () => {
  const { id, house_type } = homeCommunities[0]!
  const form = {
    name: '短表',
    labels: '满五年,地铁房',
    cover: 'a',
    user_name: '陈',
    user_phone: '138',
    trade_type: 0,
    with_project: id,
    price: '9000',
    area: '120.0',
    XXDZ: '1-2-201',
    YZSFZ: 'f,b',
  } as const
  await reader(room.enterHouse, { ...form, room_type: 0, with_house_type: house_type[1]!.id! })
  expect(rooms[0]).toMatchObject({
    HX: house_type[1]!.HX,
    ZJ: 9000,
    MJ: 120,
    YZXM: '陈',
    YZSJ: '138',
    BQ: '满五年、地铁房',
    XXDZ: '1-2-201',
    YZSFZ: 'f,b',
  })
  await reader(room.enterHouse, { ...form, room_type: 2, with_house_type: 0, ZJ: '0592-1' })
  expect(rooms[0]!.business!.business_info).toMatchObject({ DJ_price: 75, SJ: '138', ZJ: '0592-1' })
})

it('offers the latest draft only to its author, and an agency’s draft only when acting for the agency', async () => {
  const keys = async () => (await agent(room.commonGetHouseList)).body.data.map((draft) => draft!.key)
  const [first, second] = await keys()
  await agent(room.commonEditHouse, { key: first!, data: {} })
  expect(await keys()).toEqual([second, first])
  for (const call of [reader, as(2)]) expect((await call(room.commonGetHouse, { key: first! })).status).toBe(404)
})

it('hides stored comments with a forbidden word while the switch is on', async () => {
  await reader(room.houseComment, { id: home.uuid, comment: '楼道很吵' })
  const with_center = rowOf(home).id
  await agent(broker.roomForbiddenCreate, { with_center, forbidden_words: ['', '很吵'] })
  for (const forbidden_flag of [1, 0]) {
    // A call that sends only the switch keeps the stored words.
    await agent(broker.roomForbiddenCreate, { with_center, forbidden_flag } as never)
    const { data } = (await reader(room.houseCommentList, { id: home.uuid })).body
    expect(data.some(({ comment_content }) => comment_content === '楼道很吵')).toBe(!forbidden_flag)
  }
})

it('lets members of the agency comment, if the rules say so, and only the agency pin and delete others’ comments', async () => {
  const id = home.uuid
  const listed = async (who = reader) => (await who(room.houseCommentList, { id })).body.data
  const say = async (who: typeof reader, comment: string) => (await who(room.houseComment, { id, comment })).status
  expect([await say(reader, '楼道宽敞'), await say(stranger, '楼下有早市')]).toEqual([200, 200])
  const [later, earlier] = (await listed()) as [RoomComment, RoomComment]
  expect([later, earlier].map((one) => one.comment_content)).toEqual(['楼下有早市', '楼道宽敞'])

  await stranger(room.ershoufangLike, { id: earlier.id })
  const likes = async (who: typeof reader) =>
    (await listed(who)).filter(({ is_like }) => is_like).map((one) => one.comment_content)
  expect([await likes(stranger), await likes(reader)]).toEqual([['楼道宽敞'], []])

  const pin = async (who: typeof reader) => (await who(room.TopComment, { comment_id: earlier.id })).status
  expect([await pin(reader), (await listed())[0]!.id, await pin(agent), (await listed())[0]!.id]).toEqual([
    403,
    later.id,
    200,
    earlier.id,
  ])
  const remove = async (who: typeof reader, one: RoomComment) =>
    (await who(room.deleteComment, { comment_id: one.id })).status
  expect([await remove(reader, later), await remove(agent, later), await remove(reader, earlier)]).toEqual([
    403, 200, 200,
  ])
  expect((await listed()).some((one) => [later.id, earlier.id].includes(one.id))).toBe(false)

  const with_center = rowOf(home).id
  const limit = (comment_people_flag: number) =>
    agent(broker.roomForbiddenCreate, { with_center, comment_people_flag } as never)
  await limit(commentWriters.agency)
  expect([await say(reader, '再说'), await say(head, '欢迎来看')]).toEqual([403, 200])
  await limit(commentWriters.everybody)
  expect(await say(reader, '再说')).toBe(200)
})

it('accepts answers from every agency that sells the project, and leaves an owner’s number out of the review', async () => {
  const project = estates.find(({ LPMC }) => LPMC === '木棉公馆')!
  const reply = { question_id: questions.find((one) => one.project === project.id)!.id, content: '可以' }
  expect([(await reader(room.questionReply, reply)).status, (await agent(room.questionReply, reply)).status]).toEqual([
    403, 200,
  ])
  const { project: another } = rows.find((row) => row.project && row.agency !== row.project.with_mechanism)!
  await reader(room.questionCreate, { sale_center_id: another!.id, content: '样板间开放了吗' })
  const listed = async ({ id }: { id: number }) =>
    (await reader(room.questionList, { project: id } as never)).body.data.map((one) => one.content)
  expect((await listed(another!))[0]).toBe('样板间开放了吗')
  expect(await listed(project)).not.toContain('样板间开放了吗')
  const asked = { question_id: questions[0]!.id, content: '下个月开放' }
  expect((await agent(room.questionReply, asked)).status).toBe(200)

  const { id } = rows.find(({ keeper, agency, status }) => keeper === people[0]!.id && !agency && status === 5)!
  await reader(room.commentCreate, { sales_center_id: id, selling_points: '自住' })
  const { body } = await as(0)(room.commentDetail, { sales_center_comment_id: id })
  expect(body.data!.selling_points).toBe('自住')
  expect(JSON.stringify(body)).not.toContain(people[0]!.phone)
})

it('accepts complete reports, and corrections without a description', async () => {
  const before = submissions.length
  const report = {
    id: home.uuid,
    JBLX: '房源已售',
    reason: '一'.repeat(15),
    SCPZ: '',
    YHMC: '陈',
    YHK: '138',
    SFZ: '35',
  }
  for (const gap of [{ reason: '一'.repeat(14) }, { YHK: '' }])
    expect((await reader(room.roomReport, { ...report, ...gap })).status).toBe(422)
  const correction = { WTD: '其他', WT: '' }
  expect(
    (await reader(room.roomProjectReport, { ...correction, project_id: home.with_room, report_type: 2 })).status,
  ).toBe(422)
  await reader(room.roomReport, report)
  await reader(room.roomReport, { ...correction, id: home.uuid })
  await reader(room.projectReport, { ...correction, id: home.with_room })
  expect(submissions.length).toBe(before + 3)
})

it('values a home by its community, area and rooms, and keeps the valuation for its user', async () => {
  const [first, second] = homeCommunities as [Estate, Estate]
  const value = async (with_project: number, area: number, room_num: number, who = reader) =>
    (await who(room.roomValuation, { with_project, area, room_num })).body.data.area_price_array.price
  const [large, small, other] = [
    await value(first.id, 120, 4),
    await value(first.id, 60, 1),
    await value(second.id, 80, 2),
  ]
  // In 万元. The monthly and the small homes' prices differ a little from the average.
  for (const [price, estate, area] of [
    [large, first, 120],
    [small, first, 60],
    [other, second, 80],
  ] as const)
    expect(Math.abs(price / ((Number(estate.DJ) / 10_000) * area) - 1)).toBeLessThan(0.1)
  expect(small / 60).toBeGreaterThan(large / 120)
  await value(first.id, 90, 3, head)
  const { data } = (await reader(room.roomValuationList, { page: 1 })).body.data
  expect(
    data
      .slice(0, 3)
      .map(({ project, room_num, area, average_price }) => [project.LPMC, Number(room_num), area, average_price]),
  ).toEqual([
    [second.LPMC, 2, 80, other],
    [first.LPMC, 1, 60, small],
    [first.LPMC, 4, 120, large],
  ])
})

it('values homes by the months of the chart, so that some communities fall', async () => {
  const changes = new Set<boolean>()
  for (const { id } of homeCommunities) {
    const { area_price_array: value, year_data } = (await reader(room.roomValuation, { with_project: id, area: 100 }))
      .body.data
    expect(value.lastAveragePrice).toBe(year_data.at(new Date().getMonth() - 1))
    changes.add(value.price < value.lastPrice)
  }
  expect(changes.size).toBe(2)
  expect((await agent(room.roomValuationList, { page: 1 })).body.data.data).toEqual([])
})

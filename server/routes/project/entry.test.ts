/*
 * Checks how projects are entered, edited, shown, searched and offered, by sending API calls as
 * four callers with different rights. Many tests then look straight into `estates` and `rows` to
 * see what was stored, or change a row there to set up a case. These collections are shared by the
 * whole file, so a change made by one test can be met by a later one. Tests that need a fresh
 * project therefore enter one under a name of their own.
 */
import { expect, it } from 'vitest'
import { updateStatusByStatus } from '../../../src/api/broker'
import { projectApply } from '../../../src/api/news'
import * as room from '../../../src/api/room'
import * as user from '../../../src/api/user'
import { propertiesList } from '../../../src/tables/filters/workbench'
import type { FilterOption } from '../../../src/tables/types'
import { as } from '../../as'
import { agencyOf } from '../../data/agencies'
import { estates, findEstate } from '../../data/projects'
import { isOnSale, rows } from '../../data/rooms'

/**
 * The callers differ in what they may do: for 湖滨里 the guest gets 401, the reader and the agent get
 * 403, and the admin may write.
 */
const [guest, reader, agent, admin] = [as(0), as(1), as(2, '安居置业'), as(3)]
/**
 * Takes the first project with that name. A misspelt name gives undefined despite the type, and
 * the test then fails where it reads a field.
 */
const named = (name: string) => estates.find(({ LPMC }) => LPMC === name)!
const SSCQ = '福建省-厦门市-思明区'
/**
 * Saves without submitting unless `more` says otherwise, because `more` is spread last. Passing an
 * `id` in it edits that project instead of entering a new one.
 */
const enter = async (call: typeof agent, LPMC: string, more = {}) =>
  (await call(user.project, { LPMC, SSCQ, is_submit: 0, ...more })).body.data
const facility = { name: '第一小学', type: '教育', lng: 118.1, lat: 24.4 }

it('lets only the creator and the agency’s managers change a project', async () => {
  const { id, building, matching } = named('湖滨里')
  const parts = { project: id, building: building[0]!.id!, room: { LDMC: '9栋' }, house: [] }
  // Sends the writes one after another and keeps just the statuses. As a set they shrink to one
  // value only if all calls were answered alike, so a single unprotected route makes the
  // comparison fail.
  const writes = async (call: typeof agent) =>
    [
      await call(user.project, { id, is_submit: 0 }),
      await call(user.editProject, { id }),
      await call(room.secondHouseInfoAdd, { id, info: {}, life: {} }),
      await call(room.buildingType, parts),
      await call(room.buildingEdit, parts),
      await call(room.buildingHouseTypeAdd, parts),
      await call(user.projectHouse_type, { id, name: '2居 1室', area: 60 }),
      await call(room.completeType, { project: id, matching: [facility] }),
      await call(room.completeTypeEdit, { project: id, matching: [{ ...facility, id: matching[0]!.id }] }),
    ].map(({ status }) => status)
  expect(new Set(await writes(guest))).toEqual(new Set([401]))
  for (const call of [reader, agent]) expect(new Set(await writes(call))).toEqual(new Set([403]))
  // The admin comes last, since these calls really change the project.
  expect(new Set(await writes(admin))).toEqual(new Set([200]))
  // The first write carried `is_submit: 0`, yet a project that has status 2 must not fall back to
  // an unsubmitted one.
  expect(findEstate(id)!.status).toBe(2)
})

it('shows an unsubmitted project only to its agency, and refuses a duplicate only there', async () => {
  const { id } = await enter(agent, '未名苑')
  const statuses = (call: typeof agent) =>
    Promise.all([call(room.secondHouseDetail, { id }), call(room.projectDetailNew, { project: id })]).then((all) =>
      all.map(({ status }) => status),
    )
  // The answer is 404 rather than 403, so it does not reveal that the project exists.
  for (const call of [guest, reader]) expect(await statuses(call)).toEqual([404, 404])
  expect(await statuses(admin)).toEqual([200, 200])
  // The admin gets the id of the agent's project back instead of a second record. The reader may
  // use the same name without a repeat being reported.
  expect(await enter(admin, '未名苑')).toEqual({ id, is_repeat: true })
  expect((await enter(reader, '未名苑')).is_repeat).toBe(false)
  // Renaming counts as well: the project's own id does not excuse taking the name of another
  // existing project.
  expect((await enter(agent, '湖滨里', { id })).is_repeat).toBe(true)
})

it('divides the flat form into its records, and stores no other fields', async () => {
  const figures = { ZLDS: '3', ZHS: '200', ZDMJ: '10000', JJMJ: '15000', DSCWS: '20', DXCWS: '100', YDLX: '居民用电' }
  // The last four fields must not get through: `status: 2` would otherwise publish the project
  // without a submission.
  const { id } = await enter(agent, '试录苑', { ...figures, hots: 9999, status: 2, active: [{}], XSZT: '在售' })
  await enter(agent, '试录苑', { ...figures, id, ZHS: '400', WYGS: '新物业', RJL: '9' })
  await agent(user.editProject, { id, XQ_DMZP: 'a.jpg,b.jpg' })
  const stored = findEstate(id)!
  // The text with a comma becomes a list of two pictures, and the first of them also serves as
  // `LPFM`.
  expect(stored).toMatchObject({ status: 0, ZHS: 400, XQ_DMZP: ['a.jpg', 'b.jpg'], LPFM: 'a.jpg' })
  // Derived values follow the edited figures: `RJL` is 15000 / 10000 = 1.50, not the 9 that was
  // sent. `GHCW` is 20 + 100 = 120, and for 400 homes `CWPB` becomes 120 / 400 = 0.30.
  expect(stored.info).toMatchObject({ ZHS: 400, LDSL: 3, WYGS: '新物业', RJL: '1.50', CWPB: '1:0.30', GHCW: 120 })
  // `WYGS` is in this list because it belongs in `info` and must not be repeated on the project
  // itself.
  for (const name of ['hots', 'active', 'XSZT', 'WYGS']) expect(stored).not.toHaveProperty(name)
  expect((await agent(room.projectDetailNew, { project: id })).body.data.info!.YDLX).toBe('居民用电')
  // Sends one figure alone, so the ratio needs the stored `JJMJ`: 15000 / 5000 = 3. `stored` is
  // not fetched again, which works only because an edit changes the same object.
  await enter(agent, '试录苑', { id, ZDMJ: '5000' })
  expect(stored.info).toMatchObject({ RJL: '3', WYGS: '新物业' })
})

it('keeps units and covers right when the short and the long form edit the same project', async () => {
  const { id } = await enter(agent, '接力苑')
  await agent(room.secondHouseInfoAdd, { id, info: { LHL: '35%' }, life: {} })
  await agent(user.editProject, { id, XQ_SP: 'a.mp4', XQ_SP_image: 'a.jpg' })
  // The same video arrives as a list this time, not as text. That must not count as a new video,
  // or the cover would be lost.
  await enter(agent, '接力苑', { id, XQ_SP: ['a.mp4'], XQ_SP_image: 'a.jpg' })
  expect(findEstate(id)).toMatchObject({ XQ_SP_image: 'a.jpg', info: { LHL: '35' } })
  // A cover belongs to its video. With b.mp4 in place of a.mp4, the old picture is dropped even
  // though the form still sends it.
  await enter(agent, '接力苑', { id, XQ_SP: ['b.mp4'], XQ_SP_image: 'a.jpg' })
  expect(findEstate(id)).toMatchObject({ XQ_SP: ['b.mp4'], XQ_SP_image: '' })
})

it('lets a facility keep a type that is refused for new ones', async () => {
  const { id: project, matching } = named('木棉公馆')
  // Both calls send the same body, so the different answers come from the route alone: adding
  // refuses the type 项目, while editing accepts it for a facility that is already stored.
  const sent = { project, matching: [{ ...facility, type: '项目', id: matching.at(-1)!.id }] }
  expect((await admin(room.completeType, sent)).status).toBe(422)
  expect((await admin(room.completeTypeEdit, sent)).status).toBe(200)
})

it('gives buildings and house types the names that all pages read', async () => {
  const { id } = await enter(agent, '望海苑')
  const house = [{ HX: '3室2厅1卫', MJ: '89', CX: '南', HXT: 'a.jpg' }]
  // Building and house type come in together here, which is why only the first house type below
  // has a `with_building`. The second is sent without a building.
  await agent(room.buildingType, { project: id, room: { LDMC: '12号楼', LCDS: '18', DYH: '2' }, house })
  await agent(user.projectHouse_type, { id, name: '2居 1室', area: '60', toward: '东', img: 'b.jpg', price: '30000' })
  const { building, house_type } = findEstate(id)!
  // The number is taken out of "12号楼", and the other fields are stored under different names than
  // the form uses.
  expect(building).toMatchObject([{ LDH: '12', CS: '18', DY: '2' }])
  // Each house type carries both sets of names, whichever form it came from. The layouts shrink to
  // their numbers, so "2居 1室" becomes "2-1". `CKZJ` is 60 * 30000 = 1800000, given in units of ten
  // thousand as 180.
  expect(house_type).toMatchObject([
    {
      with_building: building[0]!.id,
      HXMC: '3-2-1',
      HXPMT: 'a.jpg',
      name: '3室2厅1卫',
      area: '89',
      toward: '南',
      img: 'a.jpg',
    },
    { HXMC: '2-1', HXPMT: 'b.jpg', HX: '2居 1室', MJ: '60', CX: '东', HXT: 'b.jpg', CKZJ: 180 },
  ])
})

// Each case spoils one field of a valid facility, so the message can only be about that field. The
// name of a single space shows that blank text counts as missing.
it.each([
  [{ name: ' ' }, '请输入配套名称'],
  [{ type: '娱乐' }, '请选择类型'],
  [{ lat: '' }, '请选择详细地址'],
])('refuses a facility with %j', async (wrong, message) => {
  const { body } = await admin(room.completeType, {
    project: named('湖滨里').id,
    matching: [{ ...facility, ...wrong }],
  })
  expect(body.message).toBe(message)
})

it('keeps likes, reviews and questions with the project, the consultant or the review that they are for', async () => {
  const [one, other] = [named('澜悦湾'), named('青禾里')]
  const shown = async (call: typeof agent, { id }: typeof one) =>
    (await call(room.projectDetailNew, { project: id })).body.data
  // Picks the second adviser, so that a like stored for the wrong one, or for the whole project,
  // would show. The agent's list stays false because likes belong to the user who gave them.
  const [, second] = one.advisers
  await reader(room.projectSalesLike, { id: second!.id, type: 'like' })
  const liked = async (call: typeof agent) => (await shown(call, one)).consultant!.map(({ is_like }) => is_like)
  expect([await liked(reader), await liked(agent)]).toEqual([
    [false, true],
    [false, false],
  ])

  const reviews = async (call: typeof agent, { id }: typeof one) =>
    (await call(room.newProjectCommentList, { new_project_id: id, limit: 50 })).body.data
  // Counted before the new review is written, to prove afterwards that the other project did not
  // gain one.
  const count = (await reviews(reader, other)).length
  await reader(room.newProjectComment, { id: one.id, comment: '样板间采光很好' })
  expect((await reviews(agent, one))[0]).toMatchObject({ comment_content: '样板间采光很好', like_count: 0 })
  expect(await reviews(agent, other)).toHaveLength(count)
  // The new review stands first, so index 1 is an older one. Its neighbours on both sides must
  // stay without a like.
  await agent(room.newProjectLike, { id: (await reviews(agent, one))[1]!.id })
  expect((await reviews(agent, one)).slice(0, 3).map(({ is_like }) => is_like)).toEqual([false, true, false])
  expect((await reviews(reader, one))[1]!.is_like).toBe(false)

  await reader(room.questionCreate, { sale_center_id: one.id, content: '明年几号交房' })
  const questions = async ({ id }: typeof one) =>
    (await guest(room.questionList, { sale_center_id: id })).body.data.map(({ content }) => content)
  expect((await questions(one))[0]).toBe('明年几号交房')
  expect(await questions(other)).not.toContain('明年几号交房')

  // The second unit is used because an answer that merely returned the first would pass otherwise.
  const [, unit] = one.recommend!
  const { data } = (await guest(room.getNewRecommend, { id: unit!.id! })).body
  expect([data.FH, data.userInfo!.user.id]).toEqual([unit!.FH, unit!.mechanism_with_user_id])
})

it('finds the entries of the building dictionary by name, region, kind and agency', async () => {
  // Turns the ids back into the stored projects, so the sets compare by identity and ignore order.
  // The limit of 100 must be large enough to hold all matches.
  const listed = async (filter: object) => {
    const { data } = (await guest(room.roomProjectList, { is_fast: 1, limit: 100, ...filter })).body
    return new Set(data.map(({ id }) => findEstate(id)!))
  }
  const published = estates.filter(({ status }) => status === 2)
  const agency = named('湖滨里').with_mechanism
  for (const [filter, fits] of [
    [{ q: '湖滨' }, (one) => [one.LPMC, one.LPDZ, one.SSSQ].join().includes('湖滨')],
    [{ SSCQ: '集美区' }, ({ SSCQ }) => SSCQ!.includes('集美区')],
    [{ project_type: '写字楼' }, ({ LRLX }) => LRLX === '写字楼'],
    [{ mechanism: agency }, ({ with_mechanism }) => with_mechanism === agency],
  ] as [object, (one: (typeof estates)[0]) => boolean][]) {
    const wanted = published.filter(fits)
    // Without this check a filter that matches nothing on either side would pass.
    expect(wanted.length).toBeGreaterThan(1)
    expect(await listed(filter)).toEqual(new Set(wanted))
  }
})

it.each([
  ['单价从低到高', 1],
  ['单价从高到低', -1],
])('sorts the building dictionary: %s', async (order, up) => {
  // Reads the value from the filter's own table, so the test sends what the menu would send.
  const orders = propertiesList.find(({ name }) => name === '排序')!.submenu as FilterOption[]
  const status = orders.find(({ name }) => name === order)!.value as number
  const { data } = (await guest(room.roomProjectList, { is_fast: 1, limit: 100, status })).body
  // Projects without a usable price are left out, as 0 and NaN have no place in the order.
  const prices = data.map(({ id }) => Number(findEstate(id)!.DJ)).filter(Boolean)
  // A list with few distinct prices could look sorted by chance.
  expect(new Set(prices).size).toBeGreaterThan(9)
  // `up` reverses the comparison for the falling order, so one body serves both cases.
  expect(prices).toEqual(prices.toSorted((a, b) => up * (a - b)))
})

it('signs a user up once, and only during the activity', async () => {
  const { id: room_id, active } = named('澜悦湾')
  const messages = []
  // Goes through the activities in turn and then repeats the first. The calls must not run in
  // parallel, since the last one is refused only because the first has already succeeded.
  for (const { id } of [...active!, active![0]!])
    messages.push((await reader(projectApply, { room_id, active_id: id })).body.message)
  expect(messages).toEqual(['success', '活动未开始', '活动已结束', '你已经报过名了'])
})

it('shows a project to readers while its own agency offers it', async () => {
  const { id } = rows.find(({ project }) => project?.LPMC === '木棉公馆')!
  const offered = async () => {
    const { data } = (await guest(room.newProjectList, { page: 1 })).body
    return data.some(({ LPMC }) => LPMC === '木棉公馆')
  }
  // Status 6 takes the project off the list and 5 puts it back. Ending with 5 leaves it on offer
  // again.
  for (const room_status of [6, 5] as const) {
    await agent(updateStatusByStatus, { id, room_status })
    expect(await offered()).toBe(room_status === 5)
  }
  const alsoSold = rows.find(({ project, agency }) => project && agency !== project.with_mechanism)!
  alsoSold.status = 5
  const entries = async () =>
    (await guest(room.findHouseList, { limit: 1000 })).body.data.filter(
      ({ project }) => project?.id === alsoSold.project!.id,
    )
  // Two agencies sell the project, but readers see it once.
  expect(await entries()).toHaveLength(1)
  const own = rows.find(({ project, agency }) => project === alsoSold.project && agency === project?.with_mechanism)!
  // Once the project's own agency stops, the other agency's row does not keep it listed, although
  // that row still has status 5.
  own.status = 6
  expect(await entries()).toEqual([])
  own.status = 5
  // The reverse case: the other agency withdraws, and the project stays on sale through its own.
  await agent(updateStatusByStatus, { id: alsoSold.id, room_status: 6 })
  expect([alsoSold.status, isOnSale(alsoSold.project!)]).toEqual([6, true])
})

it('sends a refused project to review again when its seller offers it', async () => {
  const row = rows.find(({ project, agency }) => project && agency !== project.with_mechanism)!
  const ask = (call: typeof agent) => call(updateStatusByStatus, { id: row.id, room_status: 1 })
  // Sets the starting state itself, because an earlier test changes a row found by the same
  // condition.
  Object.assign(row, { status: 0, reason: '资料不全' })
  // The row is checked along with the status, to show that a refused call changes nothing.
  expect([(await ask(guest)).status, row.status]).toEqual([401, 0])
  expect([(await ask(agent)).status, row.status]).toEqual([200, 1])
  // The reason for the refusal must vanish with the new request, or it would still be shown beside
  // a row under review.
  expect(row.reason).toBeUndefined()
})

it('shows the phone number of a project’s administrator only to agencies that sell it', async () => {
  const row = rows.find(({ project, agency }) => project && agency !== project.with_mechanism)!
  row.status = 5
  const { operator_phone } = agencyOf(row.project!.with_mechanism)!
  const shown = async (call: typeof agent, list: typeof room.adminMyHouse) => {
    const { data } = (await call(list, { params: { with_mechanism: row.agency, limit: 200 } })).body
    // The row has to be in the list, or this line throws. A missing phone number therefore cannot
    // be mistaken for a missing row.
    return data.find(({ id }) => id === row.id)!.project!.mechanism
  }
  expect(await shown(agent, room.adminMyHouse)).toHaveProperty('operator_phone', operator_phone)
  expect(await shown(reader, room.adminAllHouse)).not.toHaveProperty('operator_phone')
})

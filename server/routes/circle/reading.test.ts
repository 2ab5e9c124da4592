import { expect, it } from 'vitest'
import * as circle from '../../../src/api/circle'
import * as lookup from '../../../src/api/lookup'
import * as news from '../../../src/api/news'
import * as user from '../../../src/api/user'
import { as } from '../../as'
import { addPost, addRemark, isShownOutside, listedIn, posts, remarks } from '../../data/circlePosts'
import { clubs, createClub, addMembership, membershipIn, findClub, membersOf } from '../../data/circles'
import type { Club } from '../../data/circleTypes'
import { people } from '../../data/people'
import { blocks } from '../../data/relations'
import { ago } from '../../data/seed'

const [guest, reader, agent] = [as(0), as(1), as(2)]
const [readerId, agentId] = people.map(({ id }) => id) as [number, number]
const titled = (name: string) => clubs.find(({ title }) => title === name)!
const own = titled('我们上车了')
const listOf = async (call: typeof guest, one: Club, filter = {}) =>
  (await call(circle.circleArticleList, { circle_id: one.id, page: 1, limit: 100, ...filter })).body.data
const comment = (call: typeof guest, post: { id: number; club: number }, content: string) =>
  call(circle.circleArticleCommentCreate, { circle_id: post.club, circles_article_id: post.id, content })
const question = { circles_id: own.id, images: [], question_uid: readerId, anonymous: 0 as const, pay_money: 0 }

it('shows all replies below a post, and the first ones on its card', async () => {
  const post = addPost({ club: own.id, by: readerId, content: '问一句' })
  const first = addRemark({ post: post.id, by: readerId, content: '先说', thread: 0, to: 0 })
  for (let n = 0; n < 60; n++)
    addRemark({ post: post.id, by: readerId, content: '好'.repeat(500), thread: first.id, to: readerId })
  const below = (await reader(circle.circleArticleCommentList, { circles_article_id: post.id })).body.data.list
  const card = (await listOf(reader, own)).list.find(({ id }) => id === post.id)!
  const replies = [below, card.article_comment!.list].map(([thread]) =>
    thread!.son!.map(({ content }) => content.length),
  )
  expect(replies).toEqual([Array(60).fill(500), [500, 500]])
})

it('hides the rest of a paid post and its comments from outsiders, in every operation', async () => {
  const one = titled('房贷算清楚')
  const post = posts.find(({ club, content }) => club === one.id && content.length > 150)!
  const [ending, said] = [post.content.slice(-12), remarks.find((remark) => remark.post === post.id)!.content]
  const brief = addPost({ club: one.id, by: one.owner, content: '底价是八十八块八。', images: ['only-members.jpg'] })
  const reason = { argument_type: '其他', reason_type: '', describe: '', enclosure: [] }
  const reporter = { name: '', id_number: '', contact_information: '' }
  await reader(circle.circleReportCreate, { article_id: post.id, circle_id: 0, ...reason, ...reporter })
  const { data } = (await reader(circle.circleArticleCommentList, { circles_article_id: post.id })).body
  expect(data.total).toBeGreaterThan(0)
  const seen = JSON.stringify([
    data,
    await reader(user.commentList, { release: post.id }),
    await reader(user.releaseDex, { release: post.id }),
    await reader(circle.circleReportList, { page: 1 }),
    await reader(circle.circleInfo, { circles_id: one.id }),
    await guest(circle.circleArticleInfo, { circles_article_id: brief.id }),
    await guest(user.releaseDex, { release: brief.id }),
  ])
  expect(seen).toContain('底价是八…[图片]')
  for (const secret of [ending, said, '八块八', 'only-members']) expect(seen).not.toContain(secret)
  for (const answer of [
    await reader(circle.circleArticleLike, { circles_article_id: post.id }),
    await reader(user.updataOperateCollect, { release: post.id, action: 'collect' }),
  ])
    expect(answer.body.message).toBe('加入圈子后才能操作')
  for (const search of [ending, '八块八'])
    expect((await guest(user.circleQuery, { search, page: 1 })).body.data).toEqual([])
})

it('shows the name on a member’s card only inside the circle', async () => {
  const about = { circles_id: own.id }
  await agent(circle.circleCardEdit, { ...about, name: '三栋林女士' })
  await reader(circle.circleCardEdit, { ...about, name: '三栋陈先生' })
  const post = addPost({ club: own.id, by: agentId, content: '一起验房', heat: 9000 })
  const seen = async (call: typeof guest) =>
    JSON.stringify([
      await call(circle.circleInfo, about),
      await call(circle.circleArticleInfo, { circles_article_id: post.id }),
      await call(user.releaseDex, { release: post.id }),
      await call(circle.circleAnswersList, about),
      await call(circle.circleFoundThemeList),
    ])
  for (const name of ['三栋林女士', '三栋陈先生'])
    for (const [call, knows] of [
      [reader, true],
      [agent, true],
      [guest, false],
      [as(4), false],
    ] as const)
      expect((await seen(call)).includes(name)).toBe(knows)
  for (const call of [agent, reader]) await call(circle.circleCardEdit, { ...about, name: '' })
})

it('gives an applicant no member’s rights', async () => {
  const one = titled('六平米阳台')
  await reader(circle.circleJoin, { circles_id: one.id, join_type: 1 })
  const waiting = { circles_user_model: { status: 3 } }
  expect((await reader(circle.circleInfo, { circles_id: one.id })).body.data).toMatchObject({
    is_join: true,
    ...waiting,
  })
  const { list } = (await reader(circle.circleMyList, {})).body.data
  expect(list.find(({ id }) => id === one.id)).toMatchObject(waiting)
  expect((await listOf(reader, one)).list.some(({ is_join }) => is_join)).toBe(false)
  expect(
    (
      await comment(
        reader,
        posts.find(({ club }) => club === one.id)!,
        '你好',
      )
    ).status,
  ).toBe(403)
})

it('ends reading and writing with the membership, and joining and renewing with the circle’s service', async () => {
  const one = titled('商铺投资日记')
  const about = { circles_id: one.id }
  const fresh = addPost({ club: one.id, by: one.owner, content: `${'新'.repeat(120)}结尾` })
  const { list } = await listOf(agent, one)
  expect(list.length).toBeGreaterThan(0)
  expect(list.every(({ created_at }) => created_at! < ago(10))).toBe(true)
  expect((await agent(circle.circleArticleInfo, { circles_article_id: fresh.id })).body.data.content).not.toContain(
    '结尾',
  )
  expect((await comment(agent, { id: Number(list[0]!.id), club: one.id }, '还在吗')).status).toBe(403)
  // Comments written after the end of the membership are hidden, also below older posts.
  addRemark({ post: Number(list[0]!.id), by: one.owner, content: '后来补充的' })
  const talk = await agent(circle.circleArticleCommentList, { circles_article_id: list[0]!.id })
  expect(JSON.stringify(talk.body)).not.toContain('后来补充的')
  const asked = { ...question, ...about, question_uid: one.owner, content: '问' }
  expect((await agent(circle.circleQuestionCreate, asked)).status).toBe(403)

  expect((await agent(circle.circleRenewUser, about)).status).toBe(200)
  // With `is_shut_out` the app can tell blocked members that they can't take part, before they write.
  blocks.set({ id: one.owner }, agentId, true)
  expect((await agent(circle.circleInfo, about)).body.data.is_shut_out).toBe(true)
  expect((await agent(circle.circleRenewUser, about)).status).toBe(403)
  blocks.set({ id: one.owner }, agentId, false)
  for (const end of [-20, 0.1]) {
    one.expires = ago(end)
    expect((await agent(circle.circleRenewUser, about)).status).toBe(403)
  }
  expect((await reader(circle.circleJoin, { ...about, join_type: 2 })).status).toBe(403)
  const owner = as(people.findIndex(({ id }) => id === one.owner) + 1)
  const { invite_code: uuid } = (await owner(circle.circleInvite, { ...about, role: 3 })).body.data
  expect((await reader(user.inviteJoin, { uuid })).status).toBe(403)
  addMembership(one, people[9]!.id, 5, { status: 3, created_at: ago(1) })
  expect((await owner(circle.circleApprovalSuccess, { ...about, uid: people[9]!.id })).status).toBe(403)

  addMembership(one, agentId, 4)
  expect((await agent(circle.circleInfo, about)).body.data).toMatchObject({ user_renew: 2, is_expiration_tips: 0 })
  expect((await listOf(agent, one)).list.map(({ id }) => id)).toContain(fresh.id)
})

it('keeps the asker of an anonymous question unnamed, and lets only the respondent answer', async () => {
  await agent(circle.circleQuestionCreate, { ...question, content: '悄悄问一句', anonymous: true })
  const post = posts[0]!
  const { id } = (await comment(agent, post, '补充一下')).body.data
  await reader(circle.circleArticleCommentReply, { circle_id: own.id, circles_article_comment_id: id, content: '好' })
  const seen = JSON.stringify([
    await reader(circle.circleArticleInfo, { circles_article_id: post.id }),
    await reader(user.commentList, { release: post.id }),
  ])
  expect(seen).toContain('补充一下')
  await reader(user.updataOperateCollect, { release: post.id, action: 'shield_user', shield_user: 'shield' })
  expect((await reader(user.shieldList, { circle: own.id })).body.data).toEqual([])
  expect(seen).not.toMatch(new RegExp(`${people[1]!.nickname}|:${agentId}[,}]`))

  // An anonymous post stays visible to a reader who has hidden or blocked its writer. If it vanished, the reader would
  // know who wrote it.
  const asker = { circles_id: own.id, circles_user_id: membershipIn(own.id, agentId)!.id }
  await reader(circle.circleShieldCreate, asker)
  blocks.set(people[0]!, agentId, true)
  const listed = listedIn(own, people[0]).filter(({ by }) => by === agentId)
  expect([listed.includes(post), listed.every(({ anonymous }) => anonymous)]).toEqual([true, true])
  expect(JSON.stringify(await reader(user.commentList, { release: post.id }))).toContain('补充一下')
  await reader(circle.circleShieldCancel, asker)
  blocks.set(people[0]!, agentId, false)

  const reply = { circle: own.id, content: '回答', cover: [], file: [], topic: '', to: 0, type: 5, parent_id: post.id }
  expect((await agent(user.releaseLaunch, { ...reply, original: 0 })).status).toBe(403)
  await reader(user.releaseLaunch, { ...reply, original: 0 })
  expect((await agent(user.commentList, { release: post.id })).body.data[0]!.comment_content).toBe('回答')
})

it('publishes a question with its answer, which the older list shows before later comments', async () => {
  const post = addPost({ club: own.id, by: agentId, type: 2, asked: readerId, paid: true, content: '几楼好' })
  const whoReads = async () => {
    const answers = [reader, agent, as(8)].map((call) =>
      call(circle.circleArticleInfo, { circles_article_id: post.id }),
    )
    return (await Promise.all(answers)).map(({ status }) => status)
  }
  expect(await whoReads()).toEqual([200, 200, 404])
  await comment(reader, post, '中间层')
  expect(await whoReads()).toEqual([200, 200, 200])
  // A changed question would no longer fit its answer.
  const change = { circles_article_id: post.id, content: '朝向重要吗' }
  expect([(await agent(circle.circleArticleEdit, change as never)).status, post.content]).toEqual([403, '几楼好'])
  await comment(agent, post, '谢谢')
  const { data } = (await agent(user.commentList, { release: post.id })).body
  expect(data.map(({ comment_content }) => comment_content)).toEqual(['中间层', '谢谢'])
})

it('refuses comments by users blocked by the author, but shows them the answer they asked for', async () => {
  const { id: club } = createClub({
    title: '谁的',
    avatar: '',
    themes: [],
    price: 0,
    pay_type: 2,
    owner: people[8]!.id,
  })
  for (const id of [readerId, agentId]) addMembership(findClub(club)!, id)
  const by = { club, by: agentId }
  const [post, nameless] = [addPost({ ...by, content: '看房' }), addPost({ ...by, content: '匿名', anonymous: true })]
  const asked = addPost({ ...by, type: 2, asked: readerId, content: '几成首付' })
  blocks.set(people[1]!, readerId, true)
  const answers = await Promise.all([post, nameless, asked].map((one) => comment(reader, one, '在吗')))
  expect(answers.map(({ status }) => status)).toEqual([403, 200, 200])
  const answer = await agent(circle.circleArticleCommentList, { circles_article_id: asked.id })
  expect(answer.body.data.list).toMatchObject([{ content: '在吗' }])
  // Blocks by writers don't apply to managers of the circle.
  membershipIn(club, readerId)!.role = 4
  expect((await comment(reader, post, '请注意群规')).status).toBe(200)
  blocks.set(people[1]!, readerId, false)
})

it('accepts questions only to respondents and within the limits, and counts the free ones', async () => {
  const used = async () => (await agent(circle.circleQuestionCount, { circles_id: own.id })).body.data.question_times
  const before = await used()
  const plain = membersOf(own).find(({ role, uid }) => role === 5 && uid !== agentId)!
  for (const [change, status] of [
    [{ pay_money: 8 }, 422],
    [{ pay_money: 201 }, 422],
    [{ question_uid: plain.uid }, 422],
    [{ pay_money: '200' }, 200],
  ] as const)
    expect((await agent(circle.circleQuestionCreate, { ...question, content: '问', ...change })).status).toBe(status)
  posts[0]!.pending = false
  expect(await used()).toBe(before)
  await agent(circle.circleQuestionCreate, { ...question, content: '免费问' })
  const [asked] = posts
  await comment(reader, asked!, '免费答')
  await agent(circle.circleArticleDelete, { circles_article_id: asked!.id })
  expect(await used()).toBe(before + 1)
})

it('shows a post in several columns, but the entries of a closed challenge only inside it', async () => {
  await reader(circle.circleColumnCreate, { circles_id: own.id, title: '第二个' })
  const post = addPost({ club: own.id, by: agentId, content: '两处都有' })
  const holding = async () =>
    (await agent(circle.circleColumnList, { circles_id: own.id })).body.data.filter(({ release }) =>
      release!.some(({ id }) => id === post.id),
    ).length
  for (const { id } of own.columns)
    await reader(user.operateIncome, { release: post.id, action: 'inside_column', column: id })
  expect(await holding()).toBe(2)
  await reader(circle.circleColumnCancel, { circles_article_id: post.id })
  expect(await holding()).toBe(0)

  const challenge = { title: '只在里面', description: '规则', total_days: 7, end_date: '-1', show_type: 1 } as const
  const late = { circle_id: own.id, ...challenge, end_date: ago(1).slice(0, 10) }
  expect((await reader(circle.circleClockCreate, late)).status).toBe(422)
  await reader(circle.circleClockCreate, { circle_id: own.id, ...challenge })
  const punch_clock_id = Number((await reader(circle.circleClockList, { circle_id: own.id })).body.data.list[0]!.id)
  const entry = addPost({ club: own.id, by: agentId, content: '打卡', clock: punch_clock_id })
  expect((await listOf(reader, own)).list.map(({ id }) => id)).not.toContain(entry.id)
  expect((await listOf(reader, own, { punch_clock_id })).list.map(({ id }) => id)).toEqual([entry.id])
  expect(isShownOutside(entry, undefined)).toBe(false)
})

it('leaves posts that the reader has dismissed out of the featured ones', async () => {
  const batch = async () => (await reader(circle.circleFoundThemeList)).body.data.list
  const [first, second] = await batch()
  await reader(lookup.infoUninterested, { news_type: 2, news_id: first!.id })
  await reader(lookup.userBlockNews, { block_uid: second!.uid! })
  for (let round = 0; round < 20; round++)
    expect((await batch()).filter(({ id, uid }) => id === first!.id || uid === second!.uid)).toEqual([])
})

it('converts the older default settings to valid ones', async () => {
  const SZFBQZ = JSON.stringify({ theme: '所有人', comment: '所有人', month_order: '无限次' })
  await reader(user.updataCircleSetting, { circle: own.id, SZFBQZ, FBZTQX: '0', FBPLQX: '1' })
  expect(own.config).toMatchObject({ publish_permission: 1, comment_permission: 1, free_question_times: -1 })
})

it('deletes a circle when its owner leaves as the last member, without breaking the lists', async () => {
  const leave = () => reader(circle.circleExit, { circles_id: own.id, uid: readerId })
  expect((await leave()).status).toBe(422)
  for (const { uid, role } of membersOf(own))
    if (role !== 1) await reader(circle.circleUserRemove, { circles_id: own.id, uid })
  expect((await leave()).status).toBe(200)
  expect(findClub(own.id)).toBeUndefined()
  const answers = [
    await reader(circle.circleBrowseList, { page: 1 }),
    await reader(circle.circleCommentList, { page: 1 }),
  ]
  expect(answers.map(({ status }) => status)).toEqual([200, 200])
  for (let page = 1; page < 40; page++)
    expect((await reader(news.homeRecommendNewsList, { uid: readerId, page })).status).toBe(200)
})

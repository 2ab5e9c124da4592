/*
 * Checks the rules of one circle by calling API functions as people with different roles and
 * comparing the answers with the data behind them. The calls and the tests work on the same
 * in-memory objects, so a test can set a field of the course, a membership or a post directly and
 * see the effect in the next call. Results are read from responses, or from arrays such as
 * messages, sales and purses. Where time matters, a test moves an entry's date into the past or
 * fakes the clock, which is reset after each test.
 */
import { afterEach, expect, it, vi } from 'vitest'
import * as circle from '../../../src/api/circle'
import * as lookup from '../../../src/api/lookup'
import * as mine from '../../../src/api/mine'
import * as payment from '../../../src/api/payment'
import * as user from '../../../src/api/user'
import type { Id } from '../../../src/model/answer'
import type { CircleArticleDraft } from '../../../src/model/circle'
import { as } from '../../as'
import { addPost, addRemark, challenges, noDetails, posts, writtenInWeek } from '../../data/circlePosts'
import { clubs, addMembership, membershipIn, newLabel, memberships, membersOf, termEnd } from '../../data/circles'
import { nextReminder, remindOwners } from '../../data/weeklyReminders'
import { notify } from '../../data/events'
import { messages } from '../../data/messages'
import { sales } from '../../data/orders'
import { blocks } from '../../data/relations'
import { purseOf } from '../../data/wallets'
import { people } from '../../data/people'
import { lapseQuestions } from '../../data/postEndings'
import { ago, DAY, stamp } from '../../data/seed'

const course = clubs.find(({ title }) => title === '带看实战课')!
const about = { circles_id: course.id }
/**
 * The function as takes a one-based position in people, with 0 for a visitor, so the index found
 * for the id is raised by one. An id that isn't in people would give -1 + 1 = 0 and silently act
 * as a visitor.
 */
const asUser = (uid: number) => as(people.findIndex(({ id }) => id === uid) + 1)
/**
 * Takes the first member with the role. The tests rely on these numbers: 1 owner, 2 partner, 3
 * guest, 4 administrator, 5 ordinary member.
 */
const holder = (role: number) => membersOf(course).find((row) => row.role === role)!.uid
const [owner, partner, admin] = [asUser(holder(1)), asUser(holder(2)), asUser(holder(4))]
/**
 * These two are chosen by position, so the ids on the next line must use the same places counted
 * from zero: as(1) is people[0], as(3) is people[2]. The reader belongs to the course, the
 * outsider doesn't.
 */
const [reader, outsider] = [as(1), as(3)]
const [readerId, outsiderId] = [people[0]!.id, people[2]!.id]
type Call = typeof reader

/**
 * Builds a complete draft. The values come last and so replace the defaults, and a field that a
 * test leaves out is sent with its default, not omitted. The edit test depends on this.
 */
const entry = (values: Partial<CircleArticleDraft>): CircleArticleDraft => ({
  ...noDetails,
  circle_id: course.id,
  content: '今天带看了三套',
  images: [],
  attachments: [],
  types: 1,
  is_original: 2,
  task_id: 0,
  label_id: [],
  punch_clock_id: 0,
  special_column_id: 0,
  publish_time: '',
  ...values,
})
const write = (call: Call, values: Partial<CircleArticleDraft>) => call(circle.circleArticleCreate, entry(values))
/**
 * Finds a post by its exact text, because write returns only the response. A test therefore needs
 * a text that no earlier post has.
 */
const idOf = (words: string) => posts.find(({ content }) => content === words)!.id
const read = (call: Call, id: Id) => call(circle.circleArticleInfo, { circles_article_id: id })
/**
 * Returns the texts in the order of the list, without pinned posts, which would otherwise disturb
 * checks of the first entries.
 */
const listed = async (call: Call) =>
  (await call(circle.circleArticleList, { circle_id: course.id, limit: 100 })).body.data.list
    .filter(({ is_top }) => !is_top)
    .map(({ content }) => content)
/**
 * Matches titles of welcome and renewal notices only, so other messages to the same person don't
 * change the counts.
 */
const noticesOf = (uid: number) => messages.filter(({ to, title }) => to === uid && /欢迎加入|续期/.test(title))

// Runs after a failed test too, so a faked date can't leak into the next one.
afterEach(() => void vi.useRealTimers())
/**
 * Fakes only Date; real timers keep running, so awaited calls can still finish. The new time is
 * based on Date.now(), which may already be faked, so repeated calls add up: later(2) twice is
 * four days ahead.
 */
const later = (days: number) => vi.useFakeTimers({ now: Date.now() + days * DAY, toFake: ['Date'] })

// Each row names an operation, the people who may use it, and the request. The requests are valid,
// so a status other than 200 comes from the person's rights. The fee, for example, is sent at its
// present value.
it.each<[string, string, (call: Call) => Promise<{ status: number }>]>([
  ['the introduction', 'owner admin', (call) => call(circle.circleInfoEdit, { ...about, introduction: '新的介绍' })],
  ['the highlight', 'owner', (call) => call(circle.circleInfoEdit, { ...about, highlights: '' })],
  ['the fee', 'owner', (call) => call(circle.circleInfoEdit, { ...about, pay_number: course.price })],
  [
    'a camp text',
    'owner admin',
    (call) => call(circle.circleCampIntroduce, { ...about, uid: holder(2), camp_introduction: '店长' }),
  ],
  ['the menu', 'owner admin', (call) => call(circle.circleMenuSort, { circle_id: course.id, sort_value: [] })],
  ['the configuration', 'owner', (call) => call(circle.circleManageEdit, { ...about, watermark: 1 })],
  ['the requests', 'owner', (call) => call(circle.circleApprovalList, about)],
  ['the lapsed', 'owner', (call) => call(circle.circleUnrenewalList, about)],
  ['the topics', 'owner', (call) => call(user.deleteTopic, { circle: course.id, id: 1 })],
  ['the blacklist', 'owner admin', (call) => call(circle.circleBlackList, about)],
  ['the members', 'owner partner admin reader', (call) => call(circle.circleUserList, about)],
  ['the older members', 'owner partner admin reader', (call) => call(user.circleUserList, { circle: course.id })],
])('leaves %s to: %s', async (_, allowed, ask) => {
  // The allowed people are searched for as text, which works because none of the five names is
  // part of another. The name is compared along with the status so that a failure shows whose
  // rights are wrong.
  for (const [name, call] of Object.entries({ owner, partner, admin, reader, outsider }))
    expect([name, (await ask(call)).status]).toEqual([name, allowed.includes(name) ? 200 : 403])
})

it('stores nothing of a refused change', async () => {
  // The whole circle is compared as text before and after. Some requests combine several fields,
  // such as a new title with a price of 98; if fields were stored while others were still being
  // checked, the title would remain and the comparison would fail.
  const before = JSON.stringify(course)
  const free = clubs.find((one) => one.owner === readerId)!
  for (const { status } of [
    await owner(circle.circleInfoEdit, { ...about, title: '课' }),
    await owner(circle.circleInfoEdit, { ...about, title: free.title }),
    await owner(circle.circleInfoEdit, { ...about, title: '新的名字', pay_number: 98 }),
    await owner(circle.circleManageEdit, { ...about, share_theme: 0, first_renew: 0.1 }),
    await owner(circle.circleManageEdit, { ...about, free_question_times: 31 }),
    await owner(circle.circleAdmin, { ...about, uid: holder(2) }),
    await reader(circle.circleInfoEdit, { circles_id: free.id, pay_number: 99 }),
  ])
    expect(status).toBe(422)
  expect(JSON.stringify(course)).toBe(before)
})

it('keeps the fields of a post that an edit doesn’t change, such as its challenge', async () => {
  const clock = challenges.find(({ club }) => club === course.id)!
  const chosen = { is_original: 3 as const, theme_ids: ['2'], remark: '往日旧事', address_name: '湖滨里', lng: 118.1 }
  await write(reader, { ...chosen, content: '打卡', punch_clock_id: clock.id })
  const circles_article_id = idOf('打卡')
  // The draft for the edit has no challenge of its own, so entry fills in punch_clock_id 0. The
  // check below still expects the original challenge: the 0 must not detach the post from it.
  await reader(circle.circleArticleEdit, { ...entry({ ...chosen, content: '改过' }), circles_article_id })
  expect((await read(owner, circles_article_id)).body.data).toMatchObject({
    ...chosen,
    content: '改过',
    punch_clock_id: clock.id,
  })

  // Moves the end of the challenge to yesterday, so the same id that was accepted above is refused
  // in the first case below.
  clock.end_date = ago(1).slice(0, 10)
  for (const foreign of [
    { punch_clock_id: clock.id },
    { punch_clock_id: challenges[0]!.id },
    { special_column_id: clubs[0]!.columns[0]!.id },
    { task_id: posts.find(({ club, type }) => type === 3 && club !== course.id)!.id },
  ])
    expect((await write(reader, foreign)).status).toBe(422)
  // If the assignment was deleted while its answer was being written, the answer is published all the same.
  expect((await write(reader, { content: '作业', task_id: 999_999 })).status).toBe(200)
  // The person has to be a member first, otherwise the refusal could be about membership. The
  // message is checked because it must ask for real-name verification, which the claim of original
  // work requires.
  addMembership(course, people[3]!.id)
  expect((await write(as(4), { is_original: 1 })).body.message).toContain('实名认证')
})

it('shows a scheduled post only to its author until its time', async () => {
  // A negative age lies in the future: 0.2 days is 4 hours 48 minutes ahead. Cutting the text to
  // 16 characters drops the seconds, which can only make the time slightly earlier.
  await write(reader, { content: '定时', publish_time: ago(-0.2).slice(0, 16) })
  await write(reader, { content: '立即' })
  const id = idOf('定时')
  expect((await read(reader, id)).status).toBe(200)
  // Even the owner of the circle gets 404 before the time, through the older operation as well,
  // and so can't tell that the post exists.
  expect((await read(owner, id)).status).toBe(404)
  expect((await owner(user.releaseDex, { release: id })).status).toBe(404)
  expect(await listed(owner)).not.toContain('定时')
  // 0.21 days is about 14 minutes past the publication time.
  later(0.21)
  const shown = async () => (await listed(asUser(holder(1)))).slice(0, 2)
  const own = membershipIn(course.id, readerId)!
  const term = own.expires
  // The author's membership now ends before the post is due, so the post must stay hidden although
  // its time has come. Once the term is restored it appears.
  own.expires = ago(0.1)
  expect(await shown()).not.toContain('定时')
  own.expires = term
  // The scheduled post was written first but comes out on top, because its publication time is
  // later than that of the other post.
  expect(await shown()).toEqual(['定时', '立即'])
})

it('reminds the owner of an unfinished plan on Mondays and Fridays at nine, and counts a new plan from 0', async () => {
  const at = (time: string) => stamp(nextReminder(Date.parse(time)))
  // 1 March 2026 is a Sunday, so the next reminder is on Monday the 2nd. At exactly 09:00 on
  // Monday the answer is already Friday the 6th: the result is later than the given time, never
  // equal to it. One minute before nine on Friday still gives that Friday, and Saturday gives
  // Monday the 9th.
  expect(['2026-03-01 10:00', '2026-03-02 09:00', '2026-03-06 08:59', '2026-03-07 00:00'].map(at)).toEqual(
    ['2026-03-02', '2026-03-06', '2026-03-06', '2026-03-09'].map((day) => `${day} 09:00:00`),
  )
  const plan = (alarm_clock_article_quantity: number) =>
    owner(circle.circleManageEdit, { ...about, alarm_clock_article_quantity })
  // Sends the reminders that are due, then counts all those stored so far for this circle. The
  // title is looked for in the text because the owner may have other circles.
  const reminded = () => {
    remindOwners()
    return messages.filter(
      ({ to, title, content }) => to === course.owner && title === '创作闹钟' && `${content}`.includes(course.title),
    ).length
  }
  const written = writtenInWeek(course).length
  // A plan equal to the number of posts already written is fulfilled, so no reminder is sent.
  await plan(written)
  expect([written > 0, reminded()]).toEqual([true, 0])
  await plan(0)
  await plan(1)
  // The posts written earlier still exist, but after the plan has changed they no longer count.
  // With 0 of 1 written, one reminder is due.
  expect([writtenInWeek(course).length, reminded()]).toEqual([0, 1])
})

it('refuses reserved labels to members, and shows some posts only under their label', async () => {
  const reserved = course.labels.find(({ is_all }) => !is_all)!
  // Uses the title of the reserved label on purpose: the reader is refused with 403 for the name,
  // while the owner gets 422 because the label exists already. Type 1 is a label of the circle,
  // type 2 one of a member.
  const typed = { ...about, title: reserved.title, type: 2, is_all: 1, is_subject: 1 } as const
  expect((await reader(circle.circleLabelsList, about)).body.data).not.toContainEqual(reserved)
  expect((await reader(circle.circleLabelsEdit, typed)).status).toBe(403)
  expect((await write(reader, { label_id: [reserved.id] })).status).toBe(403)
  expect((await owner(circle.circleLabelsEdit, { ...typed, type: 1 })).status).toBe(422)

  // With is_subject at 0, posts with this label leave the general list and are found only through
  // the label's own list.
  reserved.is_subject = 0
  await write(admin, { content: '停课一周', label_id: [reserved.id] })
  expect(await listed(reader)).not.toContain('停课一周')
  const under = await reader(circle.circleLabelArticleList, { circle_id: course.id, article_label_id: reserved.id })
  expect(under.body.data.list).toMatchObject([{ content: '停课一周' }])
})

it('counts the owner’s labels and the columns', async () => {
  // Labels are added straight to the data, columns through the API, up to the limits of 50 and 30.
  // The second loop ends only when thirty columns exist, so creating them must succeed until then.
  while (course.labels.length < 50) course.labels.push(newLabel(`标签${course.labels.length}`))
  while (course.columns.length < 30) await owner(circle.circleColumnCreate, { ...about, title: '专栏' })
  const more = { ...about, title: '再一个', is_all: 1, is_subject: 1 } as const
  expect((await owner(circle.circleColumnCreate, more)).status).toBe(422)
  expect((await owner(circle.circleLabelsEdit, { ...more, type: 1 })).status).toBe(422)
  // The same title that the owner was refused is accepted as a member's label, since the limit
  // counts only the owner's.
  expect((await reader(circle.circleLabelsEdit, { ...more, type: 2 })).body.data.type).toBe(2)
})

it('hides older posts from new members in every operation', async () => {
  const old = addPost({ club: course.id, by: course.owner, content: '陈年旧帖', created_at: ago(400) })
  const found = async () => (await reader(user.getInfoType, { circle: course.id, query: '陈年' })).body.data.length
  // Shows that the search finds the post at first, so that the 0 below can only come from the
  // limit.
  expect(await found()).toBe(1)
  course.config.new_member_read_limit = 1
  expect(await found()).toBe(0)
  // The limit for new members also applies to visitors.
  for (const call of [reader, as(0)]) expect((await read(call, old.id)).status).toBe(404)
  expect((await reader(user.releaseDex, { release: old.id })).status).toBe(404)
  expect((await read(admin, old.id)).status).toBe(200)
})

it('shows a blacklisted member’s posts only to that member, except for anonymous questions', async () => {
  const uid = addMembership(course, people[10]!.id).uid
  const by = { club: course.id, by: uid }
  const topic = addPost({ ...by, content: '骚扰作业', type: 3 })
  const [signed, unsigned] = [addPost({ ...by, content: '骚扰' }), addPost({ ...by, content: '匿名', anonymous: true })]
  // The reader's answer belongs to the member's assignment and carries the member's comment. It
  // shows whether content by a blacklisted member also disappears from inside other people's
  // posts.
  const entry = addPost({ club: course.id, by: readerId, content: '作业答案', homework: topic.id })
  addRemark({ post: entry.id, by: uid, content: '骚扰评论' })
  const total = async () => (await reader(circle.circleInfo, about)).body.data.article_sum
  // Returns four answers: whether the signed post is listed, whether the anonymous one is, whether
  // the assignment is attached to the reader's answer, and whether its one comment is counted.
  const seen = async (call: Call) => {
    const [texts, { data }] = [await listed(call), (await read(call, entry.id)).body]
    const shown = [signed, unsigned].map(({ content }) => texts.includes(content))
    return [...shown, !!data.task_data, data.article_comment!.count === 1]
  }
  const before = await total()
  await owner(circle.circleBlackCreate, { ...about, uid })
  // The anonymous question stays visible, since its disappearance would reveal who asked it.
  for (const call of [reader, owner]) expect(await seen(call)).toEqual([false, true, false, false])
  expect([(await read(reader, signed.id)).status, (await read(asUser(uid), signed.id)).status]).toEqual([404, 200])
  // Of the member's three posts, the signed one and the assignment are no longer counted; the
  // anonymous question still is.
  expect(await total()).toBe(before! - 2)
  // Lifting the ban brings everything back, so blacklisting must hide content, not delete it.
  await owner(circle.circleBlackCancel, { ...about, uid })
  expect(await seen(reader)).toEqual([true, true, true, true])
})

it('keeps a post pinned when the older menu pins it again', async () => {
  await write(owner, { content: '置顶两次' })
  const release = idOf('置顶两次')
  // The action has to set the state, not toggle it: with a toggle, the second call would unpin the
  // post.
  for (let time = 0; time < 2; time++) await owner(user.operateLike, { release, action: 'set_top' })
  expect((await read(owner, release)).body.data.is_top).toBe(true)
})

it('keeps a member hidden after the reader has left and rejoined the circle', async () => {
  const uid = people[12]!.id
  const { id } = addMembership(course, uid)
  const post = addPost({ club: course.id, by: uid, content: '天天广告' })
  // The request names the membership, not the user. Both lists must go on showing this id after
  // the member has left and joined again, or the reader couldn't undo the hiding.
  await reader(circle.circleShieldCreate, { ...about, circles_user_id: id })
  const hidden = async () => {
    const [newer, older] = [
      (await reader(circle.circleShieldList, about)).body.data.map(({ circles_user_model }) => circles_user_model.id),
      (await reader(user.shieldList, { circle: course.id })).body.data.map((one) => one.id),
    ]
    return [(await listed(reader)).includes(post.content), newer, older]
  }
  // The hidden member leaves while the reader stays. The post and the entries in both lists are
  // checked before and after the return.
  await asUser(uid)(circle.circleExit, { ...about, uid })
  expect(await hidden()).toEqual([false, [id], [id]])
  addMembership(course, uid)
  expect(await hidden()).toEqual([false, [id], [id]])
  await reader(circle.circleShieldCancel, { ...about, circles_user_id: id })
  expect(await hidden()).toEqual([true, [], []])
})

it('welcomes accepted applicants, and refunds an expired application', async () => {
  const [accepted, waiting] = memberships.filter(({ club, status }) => club === course.id && status === 3)
  const sale = sales.find(({ by, about: what }) => by === waiting!.uid && what === String(course.id))!
  expect(noticesOf(accepted!.uid)).toEqual([])
  await owner(circle.circleApprovalSuccess, { ...about, uid: accepted!.uid })
  expect(noticesOf(accepted!.uid)).toMatchObject([{ type: 'notify', content: course.config.joining_rep_content }])
  // Read after the acceptance, so the difference at the end comes from the refund alone.
  const { income, price } = course
  // The price goes up by 50 after the applicant has paid. The refund must be the old price: the
  // income falls by price, not by price + 50.
  course.price = price + 50
  waiting!.created_at = ago(3.01)
  // Asking for the list is what settles an application older than three days, so this call must
  // come before the checks of the sale and the income.
  expect((await owner(circle.circleApprovalList, about)).body.data).toEqual([])
  course.price = price
  expect(sale.paid).toBe(false)
  expect(course.income).toBe(income - price)
})

it('hides the welcome notice from outsiders and former members, and the end of each membership from other members', async () => {
  // Reads the notice from both operations that return it, since hiding it in one alone would still
  // give it away.
  const noticeFor = async (call: Call) => [
    (await call(circle.circleManage, about)).body.data.joining_rep_content,
    (await call(circle.circleInfo, about)).body.data.config_model?.joining_rep_content,
  ]
  const { joining_rep_content: notice } = course.config
  expect(await noticeFor(reader)).toEqual([notice, notice])
  expect(await noticeFor(outsider)).toEqual(['', ''])
  const own = membershipIn(course.id, readerId)!
  const term = own.expires
  own.expires = ago(1)
  expect(await noticeFor(reader)).toEqual(['', ''])
  own.expires = term
  // Searches the whole response as text, so the field is found at whatever depth it appears.
  const members = async (call: Call) => JSON.stringify((await call(circle.circleUserList, about)).body)
  expect(await members(reader)).not.toContain('expiration_date')
})

it('refunds a question when asker or respondent has blocked the other, or the asker has left', async () => {
  const [asker, respondent] = [addMembership(course, people[2]!.id).uid, course.owner]
  const { coins } = purseOf(people[2]!)
  // Creates the question and returns a function that places an order for it, so that one question
  // can be ordered more than once.
  async function ask(anonymous: 0 | 1) {
    const question = { ...about, content: '几点集合？', images: [], question_uid: respondent, pay_money: 9, anonymous }
    const { id } = (await outsider(circle.circleQuestionCreate, question)).body.data.CommdoityOrder!
    return async () =>
      (await outsider(payment.placeOrder, { commodity: id, pay_type: 'balance' })).body.data.system_order
  }
  async function pay(order_number: string) {
    await outsider(payment.inspectPassWord, { password: '123456' })
    return (await outsider(payment.userBalancePay, { order_number, callback: '' })).body.message
  }
  for (const anonymous of [0, 1] as const) {
    const place = await ask(anonymous)
    // Both orders are placed before the first is paid. The second serves to check that a question
    // already refunded can't be paid again.
    const [first, second] = [await place(), await place()]
    await pay(first)
    // The purse counts in hundredths: a price of 9 takes 900 coins.
    expect(purseOf(people[2]!).coins).toBe(coins - 900)
    await owner(lookup.userBlockNews, { block_uid: asker })
    // If the owner blocks the asker, the question is refunded. An anonymous question isn't: the refund would reveal the
    // asker.
    expect(purseOf(people[2]!).coins).toBe(anonymous ? coins - 900 : coins)
    // After a refund the question can't be answered.
    const answer = { circle_id: course.id, circles_article_id: posts.find(({ asked }) => asked)!.id, content: '九点' }
    const speak = async () => (await owner(circle.circleArticleCommentCreate, answer)).status
    expect([await speak(), await speak()]).toEqual(anonymous ? [200, 200] : [404, 404])
    // Both comments on the anonymous question are published, but only the first notifies the asker of an answer.
    expect(messages.filter(({ to, title }) => to === asker && title === '回答')).toHaveLength(anonymous)
    // Removes the block, so that the same asker can put a question to the owner again.
    await owner(mine.blackUserCancel, { id: asker } as never)
    if (!anonymous) expect(await pay(second)).toContain('已退回')
  }
  // Paid questions don't use up free ones.
  expect((await outsider(circle.circleQuestionCount, about)).body.data.question_times).toBe(0)

  await pay(await (await ask(0))())
  // The answered anonymous question has cost 900 for good and the new signed one another 900.
  // Removing the asker returns only the latter, which leaves coins - 900.
  expect(purseOf(people[2]!).coins).toBe(coins - 1800)
  await owner(circle.circleUserRemove, { ...about, uid: asker })
  expect(purseOf(people[2]!).coins).toBe(coins - 900)

  // An anonymous question isn't refunded when its asker is removed: the time of the refund would reveal the asker. It
  // is refunded after three days without an answer.
  addMembership(course, asker)
  await pay(await (await ask(1))())
  await owner(circle.circleUserRemove, { ...about, uid: asker })
  for (const [days, held] of [
    [2, 1800],
    [2, 900],
  ] as const) {
    // The steps add up: after two days the money is still held, after four the three-day limit has
    // passed and 900 comes back. The other 900 went to the answered question.
    later(days)
    lapseQuestions()
    expect(purseOf(people[2]!).coins).toBe(coins - held)
  }
})

it('refuses to charge an order after its terms have changed', async () => {
  const coins = purseOf(people[2]!).coins
  await outsider(payment.inspectPassWord, { password: '123456' })
  for (const change of [
    () => owner(circle.circleInfoEdit, { ...about, pay_number: 100 }),
    () => owner(circle.circleManageEdit, { ...about, no_new_join: 1 }),
  ]) {
    const { id } = (await outsider(circle.circleJoin, { ...about, join_type: 2 })).body.data
    const { data } = (await outsider(payment.placeOrder, { commodity: id, pay_type: 'balance' })).body
    // The order is placed under the old terms and paid after the change. Either the changed price
    // or the ban on new members must stop the payment.
    await change()
    const { body } = await outsider(payment.userBalancePay, { order_number: data.system_order, callback: '' })
    expect(body.message).toMatch(/已变更|禁止/)
  }
  // A refused payment must neither take coins nor leave a membership behind.
  expect([purseOf(people[2]!).coins, membershipIn(course.id, outsiderId)]).toEqual([coins, undefined])
})

it('renews a circle’s service once, and notifies the members', async () => {
  const end = new Date(course.expires)
  expect((await partner(circle.circleRenew, about)).status).toBe(403)
  expect((await admin(circle.circleRenew, about)).status).toBe(200)
  expect((await owner(circle.circleRenew, about)).status).toBe(422)
  // The year is added to the previous end, not to today. setFullYear changes end and returns its
  // time in milliseconds, which stamp formats.
  expect(course.expires).toBe(stamp(end.setFullYear(end.getFullYear() + 1)))
  expect(noticesOf(readerId)).toHaveLength(1)
  // A notice tells members that the circle runs for another year. It invites a member to renew the membership only if
  // the membership is over or ends soon.
  const own = membershipIn(course.id, readerId)!
  for (const [left, isAsked] of [
    [200, false],
    [10, true],
  ] as const) {
    own.expires = ago(-left)
    notify('circleRenewal', course, own)
    // The first entry has to be the notice just sent, or the second round would still read the
    // text of the first.
    expect(String(noticesOf(readerId)[0]!.content).includes('现在可以续费')).toBe(isAsked)
  }
})

it('uses up an invitation only for a user who needs it, while there are free places', async () => {
  const invite = async (role: 2 | 3 = 2) => ({
    uuid: (await owner(circle.circleInvite, { ...about, role })).body.data.invite_code,
  })
  const [first, second] = [await invite(), await invite()]
  // The partner has the role already, so opening the invitation must not use it up: the outsider
  // can still join with it. Opening it again afterwards doesn't fail for the outsider either.
  await partner(user.inviteJoin, first)
  for (const _try of [1, 2]) expect((await outsider(user.inviteJoin, first)).status).toBe(200)
  expect(membershipIn(course.id, outsiderId)!.role).toBe(2)
  expect((await reader(user.inviteJoin, first)).body.message).toBe('邀请已失效')
  // Administrators can't accept an invitation as a guest: they would lose their rights.
  const own = membershipIn(course.id, readerId)!
  own.role = 4
  expect((await reader(user.inviteJoin, await invite(3))).status).toBe(422)
  expect(own.role).toBe(4)
  own.role = 5
  // While the owner blocks the reader, the unused invitation gives the same message as a used one,
  // so the reader doesn't learn of the block. The invitation itself stays valid for the last
  // check.
  blocks.set({ id: course.owner }, readerId, true)
  expect((await reader(user.inviteJoin, second)).body.message).toBe('邀请已失效')
  blocks.set({ id: course.owner }, readerId, false)
  // Turns up to eight ordinary members into partners directly in the data, in addition to the
  // existing ones, which fills the places.
  for (const row of membersOf(course)
    .filter(({ role }) => role === 5)
    .slice(0, 8))
    row.role = 2
  expect((await reader(user.inviteJoin, second)).body.message).toBe('邀请名额已满')
})

it('ends memberships with a whole day: a year after joining, or on the circle’s anniversary', () => {
  const created_at = '2024-02-29 10:00:00'
  const endOf = (pay_type: 1 | 2, joined: string) => termEnd({ pay_type, created_at }, Date.parse(joined))
  // Type 2 runs a year from joining, to the end of that day. Type 1 runs to the circle's
  // anniversary; for a circle created on 29 February that is the 28th in 2027, which isn't a leap
  // year.
  expect(endOf(2, '2026-05-01 10:00')).toBe('2027-05-01 23:59:59')
  expect(endOf(1, '2026-05-01')).toBe('2027-02-28 23:59:59')
  // The anniversary doesn't count if it comes only days after the payment.
  for (const joined of ['2027-05-01', '2027-02-20']) expect(endOf(1, joined)).toBe('2028-02-29 23:59:59')
})

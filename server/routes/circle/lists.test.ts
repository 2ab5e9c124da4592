import { expect, it } from 'vitest'
import * as circle from '../../../src/api/circle'
import * as mine from '../../../src/api/mine'
import { postType } from '../../../src/model/circle'
import { as } from '../../as'
import { addPost, addRemark, challenges, postLikes } from '../../data/circlePosts'
import { addMembership, clubs, createClub, findClub, newLabel, nextEntryId, themes } from '../../data/circles'
import type { Post } from '../../data/circleTypes'
import { people } from '../../data/people'
import { ago } from '../../data/seed'

const [reader, agent] = [as(1), as(2)]
const [owner, member, other] = people.map(({ id }) => id) as [number, number, number]

const own = createClub({
  title: '样样都有',
  avatar: 'all.svg',
  themes: [themes[2]!],
  price: 0,
  pay_type: 2,
  owner,
  columns: ['旧专栏', '新专栏'].map((title) => ({ id: nextEntryId(), title })),
  labels: ['旧标签', '新标签'].map((title) => newLabel(title)),
})
for (const uid of [member, other]) addMembership(own, uid)
let age = 0
const write = (content: string, values: Partial<Post> = {}) =>
  addPost({ club: own.id, by: member, content, created_at: ago(++age), ...values })
const clock = {
  id: nextEntryId(),
  club: own.id,
  by: owner,
  title: '早起',
  description: '',
  total_days: 7,
  end_date: '',
}
challenges.push({ ...clock, show_type: 0, created_at: ago(50) })
write('普通')
write('精华', { essence: true })
write('圈主', { by: owner })
const question = write('提问', { type: postType.question, asked: owner })
addRemark({ post: question.id, by: owner, content: '回答' })
const topic = write('题目', { type: postType.homeworkTopic })
write('冷门作业', { homework: topic.id })
const answer = write('热门作业', { homework: topic.id, by: other })
for (const person of people.slice(0, 2)) postLikes.set(person, answer.id, true)
write('打卡', { clock: clock.id })
write('文件', { attachments: ['a.pdf'] })
write('图片', { images: ['a.jpg'], essence: true })
write('新专栏', { columns: [own.columns[1]!.id] })
write('新标签', { labels: [own.labels[1]!.id] })
write('置顶', { top: true })

const about = { circle_id: own.id }
const textsOf = ({ body }: { body: { data: { list: { content?: string }[] } } }) =>
  body.data.list.map(({ content }) => content).join(' ')

it('shows under each tab, column, label, topic and challenge only its posts, and pinned ones first', async () => {
  const shown = Object.fromEntries(
    await Promise.all(
      own.menus.map(async ({ id, title }) => [
        title,
        textsOf(await agent(circle.circleArticleList, { ...about, limit: 20, menu_id: id })),
      ]),
    ),
  )
  expect(shown).toEqual({
    全部: '置顶 普通 精华 圈主 提问 题目 冷门作业 热门作业 打卡 文件 图片 新专栏 新标签',
    精华: '精华 图片',
    只看圈主: '圈主',
    问答: '提问',
    作业: '题目 冷门作业 热门作业',
    打卡: '打卡',
    文件: '文件',
    图片: '图片',
  })
  const filtered = async (filter: object) => textsOf(await agent(circle.circleArticleList, { ...about, ...filter }))
  expect(await filtered({ special_column_id: own.columns[1]!.id })).toBe('新专栏')
  expect(await filtered({ special_column_id: own.columns[0]!.id })).toBe('')
  expect(await filtered({ task_id: topic.id })).toBe('热门作业 冷门作业')
  expect(await filtered({ punch_clock_id: clock.id })).toBe('打卡')
  expect(await filtered({ page: 2, limit: 5 })).toBe('题目 冷门作业 热门作业 打卡 文件')
  const labelled = (label: number) =>
    agent(circle.circleLabelArticleList, { ...about, article_label_id: own.labels[label]!.id })
  expect([textsOf(await labelled(0)), textsOf(await labelled(1))]).toEqual(['', '新标签'])
})

it('counts a circle’s members and posts, a member’s posts, a homework’s writers and a challenge’s participants', async () => {
  const circles_id = own.id
  expect((await agent(circle.circleInfo, { circles_id })).body.data).toMatchObject({
    number_people: 3,
    article_sum: 13,
    question_sum: 1,
    essence_sum: 2,
    is_pay: 0,
    circle_leader: { nickname: people[0]!.nickname },
  })
  const [card, ownersCard] = [
    await agent(circle.circleCard, { circles_id }),
    await reader(circle.circleCard, { circles_id }),
  ]
  expect([card.body.data.post_number, ownersCard.body.data.post_number]).toEqual([11, 1])
  expect((await agent(circle.circleArticleList, { ...about, task_id: topic.id })).body.data.number_people).toBe(2)
  const challenge = async (call: typeof agent) =>
    (await call(circle.circleClockList, about)).body.data.list.map((one) => [one.number_people, one.is_today])
  expect(await challenge(agent)).toEqual([[1, false]])
  write('今天打卡', { clock: clock.id, by: owner, created_at: ago(0) })
  expect([await challenge(agent), await challenge(reader)]).toEqual([[[2, false]], [[2, true]]])
  expect((await agent(circle.circleAnswersList, { circles_id })).body.data).toMatchObject([{ uid: owner, number: 1 }])
})

it('lists circles by theme, name, income and posts, and suggests only those that the reader hasn’t joined', async () => {
  const list = async (filter: object) => (await agent(circle.circleList, { limit: 100, ...filter })).body.data.list
  const themed = await list({ theme_id: themes[2]!.id })
  expect(themed.length).toBeLessThan(clubs.length)
  expect(themed.map(({ id }) => id).toSorted()).toEqual(
    clubs.filter((one) => one.themes.includes(themes[2]!)).map(({ id }) => id),
  )
  const incomes = (await list({ accumulated_income: 1 })).map(({ id }) => findClub(id)!.income)
  expect(incomes).toEqual(incomes.toSorted((a, b) => b - a))
  const sums = (await list({ number_articles: 1 })).map(({ article_sum }) => article_sum!)
  expect(sums).toEqual(sums.toSorted((a, b) => b - a))
  const suggested = await list({ random: 1 })
  expect([suggested.length > 0, suggested.filter(({ is_join }) => is_join)]).toEqual([true, []])
  const found = (await agent(mine.circleList, { search: '样样' } as never)).body
  expect(JSON.stringify(found)).toContain(own.title)
  expect(JSON.stringify(found)).not.toContain('我们上车了')
  const joined = (await agent(circle.circleMyList, {})).body.data.list
  expect(joined.map(({ title }) => title)).toContain(own.title)
  expect(joined.every(({ is_join }) => is_join)).toBe(true)
})

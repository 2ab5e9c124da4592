import type { Page } from '@playwright/test'
import { posts } from '../../server/data/circlePosts'
import { clubs } from '../../server/data/circles'
import '../../server/samples/circleSamples'
import { top } from '../app'
import type { Visit } from '../visit'

const course = clubs.find(({ title }) => title === '带看实战课')!
const { id } = course
const written = posts.filter(({ club, by }) => club === id && by === course.owner)
const post = written.find(({ images }) => images.length === 3) ?? written[0]!
const draft = { content: post.content, images: post.images, attachments: [], circles_id: id, circleType: 0, types: 1 }

const tap =
  (...names: (string | RegExp)[]) =>
  async (page: Page) => {
    for (const name of names) await top(page).getByRole('button', { name }).first().click()
  }
/** A page of the circle `course`, visited by its owner. */
const at = (path: string, more: Partial<Visit> = {}): Visit => ({
  path: `pages/circle/${path}`,
  query: { id },
  as: 'agent',
  ...more,
})
const byCircleId = { query: { circleId: id } }

export default [
  at('edit/editCon'),
  at('edit/editCon', { steps: tap('打卡') }),
  at('edit/editCon', { steps: tap('作业') }),
  at('edit/editCon', { query: { id, releaseDex: post.id } }),
  at('edit/editConTwo', {
    query: { id, title: '布置作业', nowTopic: '路线', topicId: course.labels[1]!.id },
    steps: tap('标签'),
  }),
  at('edit/articleSave', { query: {}, records: { draft }, steps: tap('高级设置') }),
  at('edit/addTopic', { steps: (page) => top(page).locator('input').fill('学区') }),
  at('edit/topicAdmin', { steps: tap('管理', '全选') }),
  at('setUp/manageList'),
  at('setUp/memberJoinType'),
  at('setUp/term'),
  at('setUp/discount'),
  at('setUp/renewal/renewal'),
  at('setUp/release/release'),
  at('setUp/contentPermissions'),
  at('setUp/memberJoinCallback'),
  at('setUp/edit'),
  at('setUp/edit', { steps: tap('圈子亮点') }),
  at('setUp/edit', { steps: tap('购房指南') }),
  at('setUp/circle'),
  at('setUp/editCard', byCircleId),
  at('setUp/partner'),
  at('setUp/guest'),
  at('setUp/member'),
  at('setUp/member', { steps: tap(/^管理/) }),
  at('circleApprove', { ...byCircleId, steps: tap(/^管理/) }),
  at('blockMember', byCircleId),
  at('shieldMember', byCircleId),
  at('circleLevel', byCircleId),
  at('setUp/footprint', {
    query: { id, userId: course.owner, nickname: '林晓雯', avatar: '/oss/seed/f2.svg' },
    steps: async (page) => {
      await top(page).getByRole('button', { name: '分享' }).first().tap()
      await page.getByText('朋友圈').tap()
    },
  }),
  at('setUp/special'),
  at('setUp/special', { steps: tap('编辑') }),
  at('setUp/label'),
  at('setUp/label', { steps: tap('课程通知') }),
  at('cicrcleMenu/cicrcleMenu', { query: { createId: id }, steps: tap('隐藏图片') }),
  at('setUp/release/release', { as: 'reader' }),
  at('setUp/edit', { as: 'reader' }),
] satisfies Visit[]

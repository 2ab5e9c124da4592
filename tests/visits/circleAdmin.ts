/*
 * Builds the visits to the pages where a circle is edited and managed, from posts and topics to
 * members, prices and labels. One circle, found by title at load, serves them all, and `at` fills
 * in its id and the role of its owner. An entry states only what differs from that. The last two
 * entries open pages of the same circle as a reader instead.
 */
import type { Page } from '@playwright/test'
import { posts } from '../../server/data/circlePosts'
import { clubs } from '../../server/data/circles'
import '../../server/samples/circleSamples'
import { top } from '../app'
import type { Visit } from '../visit'

const course = clubs.find(({ title }) => title === '带看实战课')!
const { id } = course
const written = posts.filter(({ club, by }) => club === id && by === course.owner)
/**
 * Prefers a post with exactly three images and falls back to the owner's first post. If the owner
 * has written none, `post` is `undefined` and the next line throws at load.
 */
const post = written.find(({ images }) => images.length === 3) ?? written[0]!
/**
 * Reaches the `articleSave` visit through `records`, with the text and images of a real sample
 * post and no attachments.
 */
const draft = { content: post.content, images: post.images, attachments: [], circles_id: id, circleType: 0, types: 1 }

/**
 * A string matches any button whose name contains it, while a pattern can be stricter: /^管理/ skips
 * 取消管理员, which the string 管理 would match.
 */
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
/**
 * `at` spreads its second argument last, and the spread is shallow, so this replaces the default
 * query as a whole: the page gets `circleId` and no `id`. An entry that needs both has to list
 * both.
 */
const byCircleId = { query: { circleId: id } }

/**
 * The `releaseDex` entry derives its counter from the post, so a text of 240 characters expects
 * 240/10000.
 */
export default [
  at('edit/editCon'),
  at('edit/editCon', { steps: tap('打卡'), shows: ['十四天带看复盘 每次带看后写三行', '2人已打卡'] }),
  at('edit/editCon', { steps: tap('作业'), shows: ['题目为你手上的一套房画出带看路线'] }),
  at('edit/editCon', { query: { id, releaseDex: post.id }, shows: [`${post.content.length}/10000`, post.content] }),
  at('edit/editConTwo', {
    query: { id, title: '布置作业', nowTopic: '路线', topicId: course.labels[1]!.id },
    steps: tap('标签'),
  }),
  at('edit/articleSave', { query: {}, records: { draft }, steps: tap('高级设置') }),
  at('edit/addTopic', { steps: (page) => top(page).locator('input').fill('学区') }),
  at('edit/topicAdmin', { steps: tap('管理', '全选'), shows: ['准备 路线 复盘 议价 课程通知 全选'] }),
  at('setUp/manageList', { shows: ['成员加入方式 付费'] }),
  at('setUp/memberJoinType', { shows: ['固定期限 (₮ 129/年)'] }),
  at('setUp/term', { shows: ['129'] }),
  at('setUp/discount', { shows: ['8折 过期一个月内', '9折 过期一个月以上', '无折扣'] }),
  at('setUp/renewal/renewal'),
  at('setUp/release/release', { shows: ['3次'] }),
  at('setUp/contentPermissions'),
  at('setUp/memberJoinCallback', { shows: ['欢迎加入！先看看置顶的圈规'] }),
  at('setUp/edit', {
    shows: ['购房指南、经纪人 圈子介绍 每周拆一次真实带看', '谢俊豪 合伙人 五缘湾、高林片区。', '贺佳宁 嘉宾 翔安新城'],
  }),
  at('setUp/edit', { steps: tap('圈子亮点') }),
  at('setUp/edit', { steps: tap('购房指南') }),
  at('setUp/circle', { shows: ['带看实战课 林晓雯', '7条 发表主题'] }),
  at('setUp/editCard', { ...byCircleId, shows: ['林晓雯'] }),
  at('setUp/partner', { shows: ['剩余9次邀请机会'] }),
  at('setUp/guest', { shows: ['剩余49次邀请机会'] }),
  at('setUp/member', { shows: ['林晓雯 圈主 谢俊豪 合伙人 贺佳宁 嘉宾 成员 吴思琪 管理员 晚晴的家 成员'] }),
  at('setUp/member', { steps: tap(/^管理/), shows: ['取消管理员 移除该成员'] }),
  at('circleApprove', { ...byCircleId, steps: tap(/^管理/), shows: ['李牧远 许知夏 李牧远', '审核通过 驳回请求'] }),
  at('blockMember', { ...byCircleId, shows: ['黑名单 彭诗涵'] }),
  at('shieldMember', byCircleId),
  at('circleLevel', { ...byCircleId, shows: ['蔡老师聊贷款 过期时间：', '雨桐搬家日记 过期时间：'] }),
  at('setUp/footprint', {
    query: { id, userId: course.owner, nickname: '林晓雯', avatar: '/oss/seed/f2.svg' },
    // The share button is sought in `top(page)`, but 朋友圈 in the whole page, and only after the
    // first tap has asked for the share choices.
    steps: async (page) => {
      await top(page).getByRole('button', { name: '分享' }).first().tap()
      await page.getByText('朋友圈').tap()
    },
  }),
  at('setUp/special', { shows: ['带看准备 编辑 删除 现场讲解 编辑 删除 复盘与议价'] }),
  at('setUp/special', { steps: tap('编辑'), shows: ['编辑专栏 保存 (4/16) 带看准备'] }),
  at('setUp/label', { shows: ['议价 允许成员使用 课程通知 不允许成员使用'] }),
  at('setUp/label', { steps: tap('课程通知'), shows: ['4/20'] }),
  at('cicrcleMenu/cicrcleMenu', { query: { createId: id }, steps: tap('隐藏图片') }),
  at('setUp/release/release', { as: 'reader' }),
  at('setUp/edit', { as: 'reader' }),
] satisfies Visit[]

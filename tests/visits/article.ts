/*
 * Builds the visits to the article detail pages and the topic pages. Their records are picked from
 * the server's data while the module loads, after the sample import, which is there for its side
 * effects, has run. Articles and comments are found by what a page needs, such as a cover or a
 * reply, rather than by id. The two preview visits go through the editor first, because a preview
 * has no text of its own.
 */
import type { Page } from '@playwright/test'
import { commentsOn } from '../../server/data/comments'
import { isPublished, items, topics } from '../../server/data/news'
import '../../server/samples/newsSamples'
import { newsType } from '../../src/model/news'
import { open, top } from '../app'
import { isAt, press } from '../taps'
import type { Visit } from '../visit'

const DETAILS = 'pages/home/informationDetails'

/**
 * A price of 0 passes like a missing one. The `!` only quiets the type checker: without a match,
 * the destructuring below throws at load.
 */
const first = (type: number) => items.find((item) => item.news_type === type && isPublished(item) && !item.price)!
const { uuid, title, body } = first(newsType.article)
const discussed = items.find((item) => commentsOn(item).some(({ parent }) => parent))!
/**
 * Takes a comment that another one on the same item names as its parent, so the visit to a single
 * thread has a reply to show. With comments 7 and 9, where 9 has parent 7, this finds 7.
 */
const comment = commentsOn(discussed).find(({ id }) => commentsOn(discussed).some(({ parent }) => parent === id))!
/**
 * The position sets the age: the second article with a cover gets 2天前, which the `consultingList`
 * visit expects. Another order of `items` changes that text.
 */
const related = items
  .filter((item) => item.news_type === newsType.article && item.cover.length)
  .slice(0, 5)
  .map((item, at) => ({
    title: item.title,
    img: `/oss/${item.cover[0]}`,
    day_date: `${at + 1}天前`,
    come_from: '楼市观察',
    comment_sum: commentsOn(item).length,
  }))

/** A preview shows the text that its editor passes on, so this writes a text first. */
const previewOf = (preview: string, kind: string, write: (page: Page) => Promise<void>): Visit => ({
  path: `${DETAILS}/${preview}`,
  // The kind is pressed before `write` looks for its fields, and `write` must end on a screen that
  // offers 预览.
  async steps(page) {
    await open(page, '/pages/redact/send')
    await press(page, kind)
    await write(page)
    await press(page, '预览')
    await isAt(page, preview)
  },
})
const DRAFT = '周末看了三套房，最喜欢湖滨里：南北通透，走到地铁口只要六分钟。'

export default [
  { path: `${DETAILS}/index`, query: { uuid }, shows: [title!, '城市研究院 原创', '#地铁沿线#'] },
  {
    path: `${DETAILS}/index`,
    query: { uuid: first(newsType.micro).uuid },
    shows: ['林晓雯 原创', '评论 10 111赞 19转发'],
  },
  {
    path: `${DETAILS}/qaDetails`,
    query: { uuid: first(newsType.answer).uuid },
    shows: ['首付不够，先买小的还是再等两年？ 匿名用户 原创', '评论 10 149赞 24转发'],
  },
  {
    path: `${DETAILS}/likeShareList`,
    query: { id: uuid, likeCount: 12, shareCount: 3 },
    shows: ['12赞 3转发', '叶承泽 雨桐搬家日记'],
  },
  { path: `${DETAILS}/promotionPage`, query: { id: uuid, type: 3 }, shows: [title!] },
  { path: `${DETAILS}/orderPage` },
  {
    path: `${DETAILS}/consultingList`,
    query: { content: related },
    shows: ['存量房贷利率调整后，你的月供会少多少 2天前 楼市观察 19评论'],
  },
  { ...previewOf('glanceOver', '微文', (page) => top(page).getByPlaceholder('分享').fill(DRAFT)), shows: [DRAFT] },
  previewOf('glanceOvertwo', '文章', async (page) => {
    await top(page).getByPlaceholder('标题').fill('一个周末的看房笔记')
    // The draft has 31 characters, so 40 copies give 1240; a draft under 25 would miss the limit.
    await top(page).getByRole('textbox', { name: '正文' }).fill(DRAFT.repeat(40)) // an article has 1000 characters or more
    await press(page, '下一步', /分类/)
    await top(page).getByRole('checkbox', { name: '买房攻略' }).tap()
    await press(page, '保存')
    await top(page).getByRole('radio', { name: '原创' }).tap()
  }),
  {
    path: 'pages/topic/topic',
    query: { uuid: first(newsType.question).uuid },
    shows: ['八市买菜人 关注 地板和瓷砖，有孩子的家怎么选？', '2回答'],
  },
  { path: 'pages/topic/topicNews', query: { ...topics[0] }, shows: ['同一栋楼差价六十万，差在哪里'] },
  {
    path: 'pages/topic/details',
    records: {
      data: { uuid, title, name: '城市研究院', time: '2小时前', text: body.replace(/<.*?>/g, '').slice(0, 80) },
    },
    shows: ['评论 34 349赞 113转发'],
  },
  { path: 'pages/topic/discuss', query: { data: { data: { uuid, title } } } },
  { path: 'pages/discuss/list', shows: ['# 楼上漏水，邻居说不是他家的问题怎么办？ # 2314'] },
  { path: 'pages/home/report/index', query: { uuid } },
  { path: 'pages/home/report/theme', query: { uuid } },
  { path: 'components/ArticleCardWrapper/articleOutlink', bare: true },
  {
    path: 'components/comment/whole',
    query: { uuid: discussed.uuid, page: comment.id, id: comment.by, nickName: '林小满', content: comment.text },
    shows: ['回复 1 城市研究院'],
  },
] satisfies Visit[]

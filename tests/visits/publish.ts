import type { Page } from '@playwright/test'
import { isPublished, items, tags } from '../../server/data/news'
import { people } from '../../server/data/people'
import { uuidOf } from '../../server/data/seed'
import '../../server/samples/newsSamples'
import { newsType } from '../../src/model/news'
import { boards } from '../../src/tables/sampleQuestions'
import { top } from '../app'
import type { Visit } from '../visit'

const EDIT = 'pages/redact/article'
const reader = people[0]!
const own = items.find((item) => item.by === reader.id && item.news_type === newsType.article && isPublished(item))!
const question = items.find(({ news_type }) => news_type === newsType.question)!
const tag = tags.find(({ uid }) => uid === reader.id)!
const article = { title: own.title, content: own.body, type: 0, uploadList: ['seed/living1-1.svg', 'seed/park-2.svg'] }
const video = { id: 2, videoSrc: 'seed/clip-city.mp4', duration: 125 }

const tap =
  (...names: string[]) =>
  async (page: Page) => {
    for (const name of names) await top(page).getByRole('button', { name }).first().click()
  }
const micro = (steps: Visit['steps'], ...shows: string[]) => ({
  path: `${EDIT}/releaseWechat`,
  query: { type: 'wechat' },
  steps,
  shows,
})
const options = (steps?: Visit['steps']) => ({
  path: `${EDIT}/articleSave`,
  query: { id: -1 },
  records: { article },
  steps,
})

export default [
  { path: 'pages/redact/send' },
  { path: `${EDIT}/articleEdit`, query: { id: 1 }, steps: tap('更多') },
  {
    path: `${EDIT}/articleEdit`,
    query: { id: own.uuid, type: 'modify' },
    steps: tap('格式', '颜色'),
    shows: ['先买，怕的是旧房卖不掉', own.title!],
  },
  micro(tap('添加标题', '更多')),
  micro(tap('提到'), '最近联系人', '李牧远 10粉丝 钟立恒 11粉丝'),
  micro(tap('话题'), '#带押过户# 33讨论 #小户型改造# 41讨论'),
  micro(tap('更多', '链接')),
  micro(tap('更多', '投票', '添加选项')),
  { path: `${EDIT}/releaseWechat`, query: { type: 'Q' } },
  {
    path: `${EDIT}/releaseWechat`,
    query: { type: 'QA', title: question.title, uuidQ: question.uuid },
    shows: [`#${question.title}#`],
  },
  { ...options(tap('高级设置')), shows: [`${own.title} 一舟同学`] },
  options(tap('高级设置', '定时发布')),
  { path: `${EDIT}/articleVideo`, query: video, shows: ['02:05'] },
  { path: `${EDIT}/articleVideo`, query: video, steps: tap('添加详情') },
  { path: `${EDIT}/success`, query: { uuid: own.uuid } },
  {
    path: 'pages/redact/draft',
    steps: tap('管理'),
    shows: ['看了二十一套房之后，我给自己列的三条底线 文章', '批下来再来对照。 微文'],
  },
  { path: 'pages/redact/tags/createTag' },
  { path: 'pages/redact/tags/tagList', shows: ['我的看房笔记'] },
  {
    path: 'pages/redact/tags/tagNews',
    query: { ...tag },
    shows: ['13700展现 3425阅读 热度835 详细数据 看了二十一套房，我把表格发出来'],
  },
  {
    path: 'pages/redact/afflatus/index',
    shows: ['旧房变新家 写给十年后的小区', '二手房成交价 48讨论 买房&租房 46讨论'],
  },
  { path: 'pages/redact/afflatus/topics', shows: ['租房日记 31讨论 地铁沿线 28讨论'] },
  { path: 'pages/redact/afflatus/news', shows: ['学区政策变化后的三个价格信号 9690'] },
  {
    path: 'pages/redact/afflatus/active',
    query: { id: uuidOf('activity', 1), title: '看房路上的小事' },
    shows: ['#看房路上的小事#', '毕业租第一套房，把这十二条存进手机 作者:租客之家'],
  },
  {
    path: 'pages/redact/askAnswer/answer',
    query: { title: '楼层怎么选？' },
    steps: async (page) => {
      await top(page).getByRole('textbox', { name: '正文' }).fill('先看采光')
      await tap('表情', '[微笑]', '[坏笑]', '[生气]')(page)
    },
  },
  { path: 'pages/redact/askAnswer/askAnswer' },
  { path: 'pages/redact/askAnswer/replyList', query: { id: boards[0]!()[0] } },
  { path: 'pages/redact/askAnswer/answerDetails', steps: (page) => top(page).locator('article').waitFor() },
] satisfies Visit[]

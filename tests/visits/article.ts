import { commentsOn, repliesTo } from '../../server/data/comments'
import { isOut, items, topics } from '../../server/data/news'
import '../../server/samples/newsSamples'
import { newsType } from '../../src/model/news'
import type { Visit } from '../visit'

const DETAILS = 'pages/home/informationDetails'

const first = (type: number) => items.find((item) => item.news_type === type && isOut(item) && !item.price)!
const { uuid, title, body } = first(newsType.article)
const discussed = items.find((item) => commentsOn(item).some((comment) => repliesTo(comment).length))!
const comment = commentsOn(discussed).find((one) => repliesTo(one).length)!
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

export default [
  { path: `${DETAILS}/index`, query: { uuid } },
  { path: `${DETAILS}/index`, query: { uuid: first(newsType.micro).uuid } },
  { path: `${DETAILS}/qaDetails`, query: { uuid: first(newsType.answer).uuid } },
  { path: `${DETAILS}/likeShareList`, query: { id: uuid, likeCount: 12, shareCount: 3 } },
  { path: `${DETAILS}/promotionPage`, query: { id: uuid, type: 3 } },
  { path: `${DETAILS}/orderPage` },
  { path: `${DETAILS}/consultingList`, query: { content: related } },
  { path: `${DETAILS}/glanceOver` },
  { path: `${DETAILS}/glanceOvertwo` },
  { path: 'pages/topic/topic', query: { uuid: first(newsType.question).uuid } },
  { path: 'pages/topic/topicNews', query: { ...topics[0] } },
  {
    path: 'pages/topic/details',
    query: {
      data: { uuid, title, name: '城市研究院', time: '2小时前', text: body.replace(/<.*?>/g, '').slice(0, 80) },
    },
  },
  { path: 'pages/topic/discuss', query: { data: { data: { uuid, title } } } },
  { path: 'pages/discuss/list' },
  { path: 'pages/home/report/index', query: { uuid } },
  { path: 'pages/home/report/theme', query: { uuid } },
  { path: 'components/ArticleCardWrapper/articleOutlink', bare: true },
  {
    path: 'components/comment/whole',
    query: { uuid: discussed.uuid, page: comment.id, id: comment.by, nickName: '林小满', content: comment.text },
  },
] satisfies Visit[]

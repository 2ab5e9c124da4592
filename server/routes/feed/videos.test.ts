import { expect, it } from 'vitest'
import * as download from '../../../src/api/download'
import * as news from '../../../src/api/news'
import { fromNews, fromRecommended } from '../../../src/model/video'
import { as } from '../../as'
import { items, newItem } from '../../data/news'
import { people } from '../../data/people'

const [guest, reader] = [as(0), as(1)]
const videos = items.filter(({ news_type }) => news_type === 1)

async function bothLists(call: typeof reader, page: number) {
  const latest = (await call(news.homePage, { type: 'video', page })).body.data.map(fromNews)
  return [latest, (await call(news.homePage1, { page })).body.data.data.recommend.map(fromRecommended)]
}

it('sends the videos of both lists with their extras and the viewer’s rights', async () => {
  for (const list of await bothLists(reader, 1)) {
    const called = (start: string) => list.find(({ title }) => title.startsWith(start))
    expect(called('两千五')).toMatchObject({
      label: 5,
      address_name: '前埔中路',
      user_tag: { name: '租房实地看' },
      news_at: [{ nickname: '林晓雯' }],
      topic: [{}, { title: '买房&租房' }],
      comment_user: 1,
    })
    expect(called('定金和订金')).toMatchObject({ comment_user: 0, comment_user_des: '仅粉丝可评论' })
  }
})

it('never names the file of a video that isn’t paid for', async () => {
  const charged = videos.find(({ price }) => price)!
  const answers = JSON.stringify([
    await bothLists(guest, 2),
    await guest(news.particulars, { new: charged.uuid }),
    await guest(news.particulars3, { newsId: charged.id }),
  ])
  expect(answers).toContain(charged.uuid)
  expect(answers).not.toContain(charged.files[0])
})

it.each([
  [true, 200],
  [false, 403],
])('answers the download of a video that permits it: %s with %i', async (allowed, status) => {
  const { id, files } = videos.find(({ is_download, price }) => is_download === allowed && !price)!
  const file = { files_type: 2, files_url: files[0]!, with_news: id, with_circles: '', with_room: '' } as const
  expect((await reader(download.add, file)).status).toBe(status)
})

it('sends the same figures and marks in both lists', async () => {
  const earlier = { like: 3, collect: 5, share: 7 }
  const video = newItem({ news_type: 1, by: people[6]!.id, title: '新片', files: ['seed/a.mp4'], heat: 11, earlier })
  items.unshift(video)
  const about = { new: video.uuid }
  await reader(news.homeCollectActive, { ...about, type: 'collect' })
  await reader(news.writeComment, { ...about, type: 'comment', message: '拍得真好' })
  const figures = { like_count: 3, collection_number: 6, share_count: 7, comment_number: 1, popularity: 11 }
  for (const [call, is_flow] of [
    [reader, 1],
    [guest, 0],
  ] as const)
    for (const [first] of await bothLists(call, 1))
      expect(first).toMatchObject({
        ...figures,
        title: '新片',
        writer: { id: video.by },
        is_like: 0,
        is_flow,
        is_share: 0,
      })
})

/** No request may block the server for others. */
import sharp from 'sharp'
import { expect, it } from 'vitest'
import { circleArticleCommentCreate, circleArticleCreate } from '../src/api/circle'
import { homeComment, homeCreate, newsHistoryDelete, writeComment } from '../src/api/news'
import { homeSearch } from '../src/api/public'
import { useredit } from '../src/api/user'
import { cut, withoutGaps } from '../src/utils/written'
import { issueTicket } from './tickets'
import { as } from './as'
import { dispatch } from './answers'
import { posts } from './data/circlePosts'
import { memberOf } from './data/circles'
import { addComment, comments, removeComments } from './data/comments'
import { isPublished, items, newItem } from './data/news'
import { plainBody } from './data/newsViews'
import { people } from './data/people'
import { samplePicture, sampleShape } from './data/pictures'
import { endItem } from './data/postEndings'
import { uploads } from './uploads'
import { watermarked } from './watermark'

const MANY = 1_000_000

it.each<[string, () => unknown]>([
  ["a picture's name", () => samplePicture('a'.repeat(MANY))],
  ["a cover's name", () => sampleShape('a'.repeat(MANY))],
  ['an answer of blanks, on the card of its question', () => void withoutGaps(`从${' '.repeat(MANY)}到`)],
  ['the free fifth of a long article', () => void cut('长'.repeat(MANY), MANY / 5)],
  ['an article of open tags', () => plainBody({ news_type: 0, body: '<a'.repeat(MANY) }) || undefined],
  [
    'a path of slashes',
    async () => void (await dispatch({ method: 'GET', path: `/x${'/'.repeat(MANY)}x`, query: {}, body: {} })),
  ],
])('is quickly done with %s', async (_, read) => {
  expect(await read()).toBeUndefined()
})

it('searches quickly in a question with many answers', async () => {
  const question = items.findLast(({ news_type }) => news_type === 3)!
  const answers = Array.from({ length: 15_000 }, () =>
    newItem({ news_type: 4, by: people[6]!.id, body: '买得早', question: question.id }),
  )
  items.unshift(...answers)
  expect((await as(1)(homeSearch, { params: { title: '买得早', type: '6', page: 1 } })).body.data).toHaveLength(10)
  items.splice(0, answers.length)
})

it('refuses endless texts and endless lists of topics', async () => {
  const [reader, word] = [as(1), 'a'.repeat(MANY)]
  const topic = Array.from({ length: 10_000 }, (_, at) => `话题${at}`)
  for (const sent of [{ title: word }, { contnet: word }, { cover: [word] }, { topic }])
    expect(
      await reader(homeCreate, { news_type: 2, title: '', contnet: '正文', is_release: 1, ...sent }),
    ).toMatchObject({
      status: 422,
    })
  // Readers load the comments with the addresses of their authors' pictures, so the length of both is limited.
  const [message, { uuid }] = ['a'.repeat(2000), items.find((item) => isPublished(item) && !item.price)!]
  expect(await reader(writeComment, { new: uuid, type: 'comment', message })).toMatchObject({ status: 422 })
  expect(await reader(useredit, { avatar: message })).toMatchObject({ status: 422 })

  // Lists of a circle's posts contain the pictures and first comments, so the number of pictures and the length of
  // comments are limited.
  const { id: circles_article_id, club: circle_id } = posts.find(({ club }) => memberOf(people[0], club)?.role === 1)!
  const pictures = { circle_id, content: '正文', images: topic, attachments: [] }
  expect(await reader(circleArticleCreate, pictures as never)).toMatchObject({ status: 422 })
  const remark = { circle_id, circles_article_id, content: message }
  expect(await reader(circleArticleCommentCreate, remark)).toMatchObject({ status: 422 })
})

it('shows and deletes a chain of replies of any length', async () => {
  const item = items.find(({ by, draft, price }) => by === people[0]!.id && !draft && !price)!
  const first = addComment({ on: item.id, by: item.by, text: '第一句' })
  let last = first
  for (let n = 0; n < 20_000; n++) last = addComment({ on: item.id, by: item.by, text: '再说', parent: last.id })
  const { data } = (await as(1)(homeComment, { new: item.uuid })).body
  expect(data!.find(({ id }) => id === first.id)!.priview).toHaveLength(20_000)
  removeComments([first])
  expect(comments.has(last.id)).toBe(false)
})

it('deletes an item together with all its comments', () => {
  const item = items.findLast(({ news_type }) => news_type === 0)!
  const said = Array.from({ length: 50_000 }, () => addComment({ on: item.id, by: item.by, text: '好' }))
  endItem(item)
  expect(said.some(({ id }) => comments.has(id))).toBe(false)
})

it('draws no watermark on a picture with too many pixels, and scales a large one down', async () => {
  const white = async (width: number, height: number) => {
    const drawn = sharp({ create: { width, height, channels: 3, background: '#fff' } })
    return { body: new Uint8Array(await drawn.png().toBuffer()), type: 'image/png' }
  }
  const [vast, large] = [await white(8_001, 8_000), await white(6000, 3000)]
  expect(await watermarked(vast, 'image/watermark,text_55Sy')).toBe(vast)
  const { width, height } = await sharp((await watermarked(large, 'image/watermark,text_55Sy')).body).metadata()
  expect([width, height]).toEqual([4096, 2048])
})

it('draws the latest watermark before others of a flood of requests', async () => {
  const body = new Uint8Array(
    await sharp({ create: { width: 9, height: 9, channels: 3, background: '#fff' } })
      .png()
      .toBuffer(),
  )
  const order: string[] = []
  const ask = async (name: string) => {
    await watermarked({ body, type: 'image/png' }, 'image/watermark,text_55Sy')
    order.push(name)
  }
  await Promise.all(['flood 1', 'flood 2', 'flood 3', 'reader'].map(ask))
  expect(order.indexOf('reader')).toBeLessThan(order.indexOf('flood 2'))
})

it('refuses to look up an endless list', async () => {
  const ids = Array.from({ length: 20_000 }, (_, at) => at)
  expect((await as(1)(newsHistoryDelete, { ids })).status).toBe(400)
})

it('doesn’t render an uploaded SVG, whatever its file name', async () => {
  const text = `<svg xmlns="http://www.w3.org/2000/svg"><text>${'a'.repeat(MANY)}</text></svg>`
  const drawing = { body: new TextEncoder().encode(text), type: 'image/svg+xml' }
  expect(await watermarked(drawing, 'image/watermark,text_55Sy')).toBe(drawing)
  const form = new FormData()
  const headers = { authorization: issueTicket('upload', '0/') }
  form.set('key', '0/news/drawing.jpg')
  form.set('file', new File([text], 'drawing.jpg'))
  expect((await uploads.request('/_platform/oss/files', { method: 'POST', headers, body: form })).status).toBe(415)
})

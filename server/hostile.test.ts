/** No request may block the server for others. */
import sharp from 'sharp'
import { expect, it } from 'vitest'
import { circleArticleCommentCreate, circleArticleCreate } from '../src/api/circle'
import { uploadPolicy } from '../src/api/broker'
import { homeComment, homeCreate, homeHotsList, newsHistoryDelete, newVote, writeComment } from '../src/api/news'
import { homeSearch } from '../src/api/public'
import { buildingType, hotSale, SecondRoomEdit } from '../src/api/room'
import { checktest, releaseLaunch, useredit } from '../src/api/user'
import { cut, withoutGaps } from '../src/utils/written'
import { issueTicket } from './tickets'
import { as } from './as'
import { dispatch } from './answers'
import { posts } from './data/circlePosts'
import { clubs, memberOf } from './data/circles'
import { addComment, comments, removeComments } from './data/comments'
import { isPublished, items, newItem, newPoll, topicCalled } from './data/news'
import { plainBody } from './data/newsViews'
import { people } from './data/people'
import { samplePicture, sampleShape } from './data/pictures'
import { endItem } from './data/postEndings'
import { estates } from './data/projects'
import { rows } from './data/rooms'
import { DAY } from './data/seed'
import { files, storedFiles } from './files'
import { uploads } from './uploads'
import { drawInTurn, watermarked } from './watermark'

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

it('searches quickly in many answers among many topics', async () => {
  const question = items.findLast(({ news_type }) => news_type === 3)!
  const topics = Array.from({ length: 5000 }, (_, at) => topicCalled(`话题${at}`).id).slice(-50)
  const answers = Array.from({ length: 15_000 }, () =>
    newItem({ news_type: 4, by: people[6]!.id, body: '买得早', question: question.id, topics }),
  )
  items.unshift(...answers)
  expect((await as(1)(homeSearch, { params: { title: '买得早', type: '6', page: 1 } })).body.data).toHaveLength(10)
  items.splice(0, answers.length)
})

it('sends little of a large record in a feed, but all options of its poll', async () => {
  const [reader, options] = [as(1), Array.from({ length: 50 }, (_, at) => `选项${at}`)]
  const cover = Array.from({ length: 100 }, (_, at) => `${at}/${'a'.repeat(900)}.jpg`)
  const poll = newPoll('选哪个？', options, DAY)
  items.unshift(newItem({ news_type: 5, by: people[0]!.id, title: '投票', cover, poll }))
  await reader(newVote, { vote_id: poll.id, option_id: 49 })
  const { data } = (await reader(homeHotsList, { page: 1 })).body.data
  expect(JSON.stringify(data[0]).length).toBeLessThan(10_000)
  expect(data[0]!.vote_info).toMatchObject({
    is_vote: 49,
    option: options.map((title, at) => ({ title, count: +(at === 49) })),
  })
  items.shift()
})

it('sends little of a large project to the picker of communities', async () => {
  const [project] = estates
  const { sell } = project!
  project!.sell = Array.from({ length: 100 }, () => ({ XSZT: '售'.repeat(1000) }))
  const { data } = (await as(1)(hotSale, { params: { q: project!.LPMC, status: 2 } })).body
  expect(JSON.stringify(data.find(({ id }) => id === project!.id)).length).toBeLessThan(10_000)
  project!.sell = sell
})

it('refuses endless texts and endless lists of topics', async () => {
  const [reader, word] = [as(1), 'a'.repeat(MANY)]
  const topic = Array.from({ length: 10_000 }, (_, at) => `话题${at}`)
  const polls = [
    { vote: ['甲', '乙'], vote_title: '题'.repeat(101) },
    { vote: ['甲'.repeat(11), '乙'], vote_title: '题' },
  ]
  const outer_chain = { type: 'jd', url: `https://example.com/${'a'.repeat(4000)}` }
  const texts = [{ title: word }, { title: topic }, { contnet: word }, { contnet: word.slice(0, 10_001) }]
  for (const sent of [...texts, ...polls, { cover: [word] }, { topic }, { outer_chain }])
    expect(
      await reader(homeCreate, { news_type: 2, title: '', contnet: '正文', is_release: 1, ...sent } as never),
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

it('takes texts as long as the forms do', async () => {
  const [agent, admin, long] = [as(2, '安居置业'), as(3, '安居置业'), '长'.repeat(10_000)]
  const club = clubs.find(({ owner }) => owner === people[1]!.id)!
  const asked = posts.find((post) => post.asked === people[1]!.id && post.club === club.id)!
  const row = rows.find(({ keeper, room }) => keeper === people[1]!.id && room?.LRLX === '住宅')!
  const keys = Array.from({ length: 100 }, (_, at) => `1000002/room/0123456789abcdefg${1_800_000_000_000 + at}.jpeg`)
  const contacts = Array.from({ length: 20 }, () => ({ name: '郑秀云', phone: '13900001111', relationship: '夫妻' }))
  const listing = { SNT: keys.join('|-=-|'), QTLXR: JSON.stringify(contacts) }
  const floors = JSON.stringify(Array.from({ length: 60 }, () => ({ up: '12', roomNumber: '4' })))
  const building = { LDMC: '长楼', TSLC: floors }
  const friends = JSON.stringify(Array.from({ length: 500 }, (_, at) => at))
  const news = items.find((item) => item.news_type === 3 && isPublished(item))!.uuid
  const article = `<p>${'<strong>长</strong>'.repeat(10_000)}</p>`
  const answers = await Promise.all([
    agent(homeCreate, { news_type: 0, title: '长文', contnet: article, is_release: 1 }),
    agent(homeCreate, { news_type: 4, title: '', contnet: long, is_release: 1, news }),
    agent(circleArticleCreate, { circle_id: club.id, content: long, images: [], attachments: [] } as never),
    agent(releaseLaunch, { circle: club.id, content: long, type: 5, parent_id: asked.id } as never),
    agent(uploadPolicy, { title: '政策', detail: long, cover: 'a.jpg' } as never),
    agent(SecondRoomEdit, { id: row.room!.id, room: listing } as never),
    agent(checktest, { name: '大群', userList: friends } as never),
    admin(buildingType, { project: estates.find(({ LPMC }) => LPMC === '湖滨里')!.id, room: building, house: [] }),
  ])
  expect(answers.map(({ status, body }) => (status === 200 ? 200 : body.message))).toEqual(answers.map(() => 200))
  expect(row.room).toMatchObject(listing)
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

it('stores an uploaded photo before it draws the watermarks of a flood of requests', async () => {
  const order: string[] = []
  const work = (purpose: 'upload' | 'watermark') => drawInTurn(purpose, async () => void order.push(purpose))
  await Promise.all([work('watermark'), work('upload'), work('watermark'), work('watermark')])
  expect(order.indexOf('upload')).toBe(1)
})

const fileOf = (content: string | Buffer) => new File([new Uint8Array(Buffer.from(content))], 'blob')

async function upload(name: string, content: string | Buffer, { still = '' as string | Buffer, isStated = true } = {}) {
  const form = new FormData()
  form.set('key', `1002/news/${name}`)
  form.set('file', fileOf(content))
  if (still) form.set('still', fileOf(still))
  const headers = { authorization: issueTicket('upload', '1002/'), ...(isStated && { 'content-length': '1' }) }
  return (await uploads.request('/_platform/oss/files', { method: 'POST', headers, body: form })).status
}

it('lets no browser render an uploaded SVG, and doesn’t render it itself', async () => {
  const text = `<svg xmlns="http://www.w3.org/2000/svg"><text>${'a'.repeat(MANY)}</text></svg>`
  const drawing = { body: new TextEncoder().encode(text), type: 'image/svg+xml' }
  expect(await watermarked(drawing, 'image/watermark,text_55Sy')).toBe(drawing)
  expect([await upload('drawing.jpg', text), await upload('drawing.svg', text)]).toEqual([415, 200])
  expect((await files.request('/oss/1002/news/drawing.svg')).headers.get('content-type')).toBe(
    'application/octet-stream',
  )
})

it('refuses small files that claim millions of pixels, whatever their file name', async () => {
  const gif = (whole: number, frame: number) => {
    const file = Buffer.from('47494638396100000000800000000000ffffff2c00000000000000000002024401003b', 'hex')
    for (const at of [6, 8]) file.writeUInt16LE(whole, at)
    for (const at of [24, 26]) file.writeUInt16LE(frame, at)
    return file
  }
  const bmp = (width: number, height: number) => {
    const file = Buffer.alloc(100)
    file.write('BM')
    file.writeInt32LE(40, 14)
    file.writeInt32LE(width, 18)
    file.writeInt32LE(height, 22)
    return file
  }
  const avif = Buffer.from('\0\0\0\x18ftypmif1\0\0\0\0miafavif')
  const [vast, sound] = [
    [gif(16_000, 1), gif(1, 16_000), bmp(16_000, 1), bmp(1, -16_000), Buffer.from(`BA${'\0'.repeat(12)}BM`), avif],
    [gif(20, 20), bmp(20, -20), 'BMW 3系，九成新，价格面议，欢迎来电'],
  ]
  for (const ending of ['gif', 'bmp', 'txt', 'pdf', 'mp4']) {
    const statuses = (files: (string | Buffer)[], name: string) =>
      Promise.all(files.map((file, at) => upload(`${name}${at}.${ending}`, file)))
    expect(await statuses(vast, 'vast')).toEqual(vast.map(() => 415))
    expect(await statuses(sound, 'sound')).toEqual(sound.map(() => 200))
  }
  expect(await upload('avif.jpg', avif)).toBe(415)
  expect(await upload('film.mp4', 'film', { still: gif(16_000, 1) })).toBe(415)
})

it('keeps only the first frame of a moving picture with a side over 1,024 pixels', async () => {
  const film = async (width: number) => {
    const frame = (background: string) => sharp({ create: { width, height: 9, channels: 3, background } }).png()
    return sharp([await frame('red').toBuffer(), await frame('blue').toBuffer()], { join: { animated: true } })
  }
  const kept = async (name: string, content: Buffer) => {
    expect(await upload(name, content)).toBe(200)
    return Buffer.from(storedFiles.get(`1002/news/${name}`)!.body)
  }
  for (const format of ['gif', 'webp'] as const)
    for (const [width, frames] of [[1024, 2] as const, [1025, 1] as const]) {
      const picture = await kept(`${width}.${format}`, await (await film(width)).toFormat(format).toBuffer())
      const { pages = 1, ...stored } = await sharp(picture).metadata()
      expect({ ...stored, pages }).toMatchObject({ format, width, height: 9, pages: frames })
    }
  // A PNG with the chunk `acTL` before its pixels is a moving one.
  const png = await (await film(1025)).png().toBuffer()
  const control = Buffer.from('\0\0\0\x08acTL'.padEnd(20, '\0'))
  const moving = Buffer.concat([png.subarray(0, 33), control, png.subarray(33)])
  expect((await kept('moving.png', moving)).includes('acTL')).toBe(false)
})

it('refuses a progressive photo with too many pixels, but no other one', async () => {
  const photo = (progressive: boolean) =>
    sharp({ create: { width: 8001, height: 8000, channels: 3, background: '#fff' } })
      .jpeg({ progressive })
      .toBuffer()
  expect(await upload('progressive.jpg', await photo(true))).toBe(413)
  expect(await upload('ordinary.jpg', await photo(false))).toBe(200)
})

it('reads no upload that doesn’t state its length', async () => {
  expect(await upload('endless.txt', 'a', { isStated: false })).toBe(411)
})

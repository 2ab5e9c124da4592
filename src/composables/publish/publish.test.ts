// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { sendThrough } from '@/api/endpoint'
import { holdInput, ownInputs } from '@/composables/keptInput'
import { tabRecords } from '@/composables/tabRecords'
import type { NewsItem } from '@/model/news'
import { viewScope } from '@/model/publish'
import type { PageInstance, PageMoves } from '@/platform/pages'
import { settings } from '@/settings'
import { watermarkSuffix } from '@/utils/watermark'
import { withTitleAsTopic } from './editor'
import { DAY, defaultOptions, emptyNews, newsToEdit, HOUR, canSchedule, publishBody } from './newsInWriting'
import { changeKind, markDraftsSent, recall, remember } from './progress'
import { publishAndShow, publishNews, saveDraft } from './publishNews'
import { cardOf, findLink } from './links'

const ours = `${settings.webHost}/#/pages`
sendThrough(async ({ path }) => {
  if (!path.endsWith('/7')) throw new Error('unknown')
  return { data: { uuid: '7', name: '湖滨里', YZSJ: '13800000000' } }
})

it.each([
  ['快看 https://item.jd.com/1.html?a=1这个不错', { type: 'jd', url: 'https://item.jd.com/1.html?a=1' }],
  ['HTTPS://m.tb.cn/h.x', { type: 'taobao', url: 'HTTPS://m.tb.cn/h.x' }],
  ['https://evil.example/jd.com', '当前链接无效'],
  ['https://jd.com@evil.example/', '当前链接无效'],
  ['https://notjd.com/', '当前链接无效'],
  [`${ours}/houseDetail/roomDetail/index?id=7`, { type: 'room', id: '7', roomInfo: { uuid: '7', name: '湖滨里' } }],
  [`${ours}/circle/punch?id=8`, '当前链接不是完整链接'],
  [`${ours}/video/listLook/index/index`, '当前链接不是完整链接'],
  [`${ours}/home/homePage/index`, '当前链接无效'],
])('reads the link in %s', async (text, card) => {
  expect(await cardOf(findLink(text)!)).toEqual(card)
})

it('sends an anonymous post without watermarked keys, and no post with empty slots or a price that its kind can’t have', () => {
  const post = { ...emptyNews(), type: 3, anonymous: true, is_original: 1, charge_price: 5, vote: ['', ''] }
  const body = publishBody(post, ['a.png', `b.png${watermarkSuffix('林晓雯')}`, ''])
  expect(body).toMatchObject({ cover: ['a.png', 'b.png'], vote: [], is_original: 0, charge_price: 0 })
})

it('reopens a draft with the times that are still to come, and a video draft as a video', () => {
  const reopened = (more: Partial<NewsItem>) =>
    newsToEdit({ vote_title: '选', vote: ['甲', '乙'], ...more } as NewsItem)
  expect(reopened({ vote_time: Date.now() + 5 * HOUR - 1000, release_time: '2999-01-01 08:00' })).toMatchObject({
    vote_time: 5 * HOUR,
    release_time: '2999-01-01 08:00',
  })
  expect(reopened({ vote_time: 1, release_time: '2001-01-01 08:00' })).toMatchObject({
    vote_time: DAY,
    release_time: '',
  })
  expect(reopened({ news_type: 1, detail: { contnet: '', files: 'xdocx.mp4' } })).toMatchObject({
    videoSrcs: 'xdocx.mp4',
    files: [],
  })
})

it('reopens an article with its pictures from a back end on another host', () => {
  const own = settings.httpImage
  settings.httpImage = 'https://api.example.com/oss/'
  const { content } = newsToEdit({ detail: { contnet: '<p><img src="/oss/a.svg"></p>' } } as NewsItem)
  settings.httpImage = own
  expect(content).toBe('<p><img src="https://api.example.com/oss/a.svg"></p>')
})

it('keeps no text that the server has stored, but later changes', () => {
  const keyOf = (id: number) => `${ownInputs()}:writing::${id}`
  const texts = [
    { writing: 'out', typed: 20 },
    { writing: 'out', typed: 5 },
    { writing: 'another', typed: 5 },
  ]
  const both = [localStorage, sessionStorage]
  for (const storage of both) texts.forEach((text, id) => storage.setItem(keyOf(id), JSON.stringify(text)))
  remember('out', { sent: 10 })
  for (const storage of both)
    expect(texts.map((_, id) => storage.getItem(keyOf(id)) !== null)).toEqual([true, false, true])
})

it('ends the texts from which a published text was made, but none that was made from it', () => {
  const keyOf = (writing: string) => `${ownInputs()}:writing::${writing}`
  const article = changeKind(emptyNews('micro-post'))
  const shortened = changeKind(emptyNews(article))
  const texts = ['micro-post', article, shortened]
  for (const writing of texts) localStorage.setItem(keyOf(writing), JSON.stringify({ writing, typed: 1 }))
  remember(article, { sent: Date.now() })
  expect(texts.filter((writing) => localStorage.getItem(keyOf(writing)))).toEqual([shortened])
})

it('turns a text into the same one again, unless an editor shows that one', () => {
  const made = changeKind(emptyNews('turned twice'))
  const text = { writing: made, typed: 1 }
  localStorage.setItem(`${ownInputs()}:writing:new 0:1`, JSON.stringify(text))
  expect(changeKind(emptyNews('turned twice'))).toBe(made)
  const editor = holdInput('writing', () => text, { address: 'new 0' })
  expect(editor.kept).toMatchObject(text)
  expect(changeKind(emptyNews('turned twice'))).not.toBe(made)
  editor.drop()
})

it('passes only changed options between a text and the one that was made from it', () => {
  const key = `${ownInputs()}:writing::source`
  const made = changeKind(emptyNews('source'))
  const progress = { options: { ...defaultOptions(), view_scope: viewScope.followers } }
  localStorage.setItem(key, JSON.stringify({ writing: 'source', typed: 1, progress }))
  remember(made, { options: { ...defaultOptions(), charge_price: 5 } })
  const options = { view_scope: viewScope.followers, charge_price: 5 }
  expect(JSON.parse(localStorage.getItem(key)!)).toMatchObject({ progress: { options } })
  localStorage.setItem(`${ownInputs()}:writing::made`, JSON.stringify({ writing: made, typed: 1 }))
  changeKind(emptyNews('source'))
  expect(recall(made)).toMatchObject({ options })
  // The writer makes the article public, and then sets the micro-post to followers again.
  remember(made, { options: defaultOptions() })
  remember('source', { options: { ...defaultOptions(), ...options } })
  changeKind(emptyNews('source'))
  expect(recall(made)).toMatchObject({ options: { view_scope: viewScope.followers } })
})

it('schedules only items that aren’t published yet', () => {
  const times = [
    canSchedule(false),
    canSchedule(true, '2999-01-01 08:00'),
    canSchedule(true),
    canSchedule(true, '2001-01-01 08:00'),
  ]
  expect(times).toEqual([true, true, false, false])
})

it('replaces the topics of a question by the question', () => {
  expect(withTitleAsTopic(['楼层', '装修', '怎么选'], '楼层怎么选')).toEqual(['楼层怎么选', '装修'])
  expect(withTitleAsTopic(['装修'], ' ')).toEqual(['装修'])
  expect(withTitleAsTopic(['楼层怎么选', '装修'], '哪层安静', '楼层怎么选')).toEqual(['装修', '哪层安静'])
})

const poll = { vote: ['甲', '乙'], vote_title: '选哪个', vote_time: 5 }
it.each([
  ['keeps a published poll', poll, { vote: [], vote_title: '' }],
  ['can bring the first poll', {}, poll],
])('a change to an item %s', async (_, stored, written) => {
  const sent: unknown[] = []
  sendThrough(async ({ path, body }) => {
    if (path.endsWith('/edit')) sent.push(body)
    return { uuid: '9', ...stored }
  })
  const page = { showBusy: () => () => {} } as unknown as PageMoves
  const body = { ...publishBody(emptyNews()), ...written }
  expect(await publishNews(page, body, { writing: 'changed', edited: '9' })).toBe('9')
  expect(sent).toMatchObject([poll])
})

it.each([
  ['published', publishAndShow, '/pages/redact/article/success'],
  ['saved as a draft', saveDraft, '/pages/home/homePage/index'],
])('a text can only be %s with the server’s consent', async (writing, finish, next) => {
  const told: string[] = []
  const page = {
    showBusy: () => () => {},
    inUse: () => true,
    say: (text: string) => told.push(text),
    push: (target: string | { path: string }) => told.push(typeof target === 'string' ? target : target.path),
  } as unknown as PageInstance
  const end = () => finish(page, publishBody(emptyNews()), { writing })
  sendThrough(async () => Promise.reject({ status: 500, message: '请稍后再试' }))
  await end()
  expect(told).toEqual([])
  sendThrough(async () => ({ uuid: '9' }))
  await end()
  expect(told.at(-1)).toBe(next)
})

it('skips stored texts of another form', () => {
  for (const old of [{ out: {} }, [5, null, ['out'], ['out', null], ['out', { draft: '7' }]]]) {
    tabRecords.set('articleProgress', old)
    markDraftsSent(['7'], 1)
  }
  expect(recall('out')).toEqual({ sent: 1 })
})

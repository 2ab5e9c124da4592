import { expect, it } from 'vitest'
import type { Work } from '@/model/creator'
import { toFeedItem } from '@/model/feed'
import { newsType, type NewsItem } from '@/model/news'
import { draftPage, editingPage, readingPage } from './pages'

it.each([
  ['article', 'home/informationDetails/index', 'redact/article/articleEdit'],
  ['vote', 'home/informationDetails/index', 'redact/article/articleEdit'],
  ['micro', 'home/informationDetails/index', 'redact/article/releaseWechat?wechat'],
  ['video', 'video/listLook/index/index', 'redact/article/articleVideo'],
  ['question', 'topic/topic', 'redact/article/releaseWechat?Q'],
  ['answer', 'home/informationDetails/qaDetails', 'redact/article/releaseWechat?QA'],
] as const)('reads and edits one’s own %s on the pages for its kind', (kind, reading, editor) => {
  const item = { uuid: '7', news_type: newsType[kind] } as NewsItem
  const work = { ...item, ...toFeedItem(item) } as Partial<Work> as Work
  const read = readingPage(work)!
  expect([read.path, read.query.uuid ?? read.query.id]).toEqual([`/pages/${reading}`, '7'])
  const [path, type] = `/pages/${editor}`.split('?')
  for (const { path: opened, query } of [editingPage(work), draftPage(item)]) {
    expect([opened, query.uuid ?? query.id]).toEqual([path, '7'])
    if (type) expect(query.type).toBe(type)
  }
})

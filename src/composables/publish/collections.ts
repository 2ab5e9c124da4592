import { newsTagAll } from '@/api/news'
import type { NewsTag } from '@/model/news'
import { modal } from '@/platform/dialogs'
import { currentPage } from '@/platform/pages'

export async function collectionsToChoose(): Promise<NewsTag[] | undefined> {
  const page = currentPage()!
  const { data } = await newsTagAll().finally(page.showBusy())
  if (data.length || !page.inUse()) return data
  const { confirm } = await modal({ title: '暂无合集', content: '是否前往创建' })
  if (confirm) void page.push('/pages/redact/tags/createTag')
  return undefined
}

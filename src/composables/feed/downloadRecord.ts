/** Adds pictures, videos and documents to 我的下载, a list on the server. No file is written on the phone. */
import { add } from '@/api/download'
import { accepted } from '@/composables/action'
import { fileType, type FileSource, type NewDownload } from '@/model/download'
import { modal } from '@/platform/dialogs'
import { currentPage } from '@/platform/pages'
import { previewImages } from '@/platform/preview'
import { Viflogin } from '@/store/login'
import { formatImage } from '@/utils/image'

export const SAVE_BUTTON = '保存到我的下载'

export async function recordDownload(
  files_type: NewDownload['files_type'],
  key: string,
  source: Partial<FileSource>,
): Promise<boolean> {
  if (!Viflogin()) return false
  const page = currentPage()!
  const record = { with_news: '', with_circles: '', with_room: '', ...source, files_type, files_url: formatImage(key) }
  if (!(await accepted(() => add(record).finally(page.showBusy('下载中'))))) return false
  if (page.inUse()) void modal({ title: '提示', content: '下载成功，可到“我的-我的下载”中查看。', showCancel: false })
  return true
}

export async function previewPictures(keys: string[], current: number, source: Partial<FileSource>): Promise<void> {
  const chosen = await previewImages({ urls: keys.map(formatImage), current, longPress: [SAVE_BUTTON] })
  if (chosen) await recordDownload(fileType.picture, keys[chosen.imageIndex]!, source)
}

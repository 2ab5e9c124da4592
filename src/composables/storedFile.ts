import { openDocument } from '@/platform/files'
import { download } from '@/platform/download'
import { currentPage } from '@/platform/pages'
import { ShowToast } from '@/platform/dialogs'
import { fileName } from '@/utils/fileKind'
import { formatImage } from '@/utils/image'

/** Fetches a document of the image host and shows it. */
export async function openStoredFile(key: string, { menu = false } = {}): Promise<void> {
  const page = currentPage()!
  const got = await download({ url: formatImage(key) })
    .catch(() => undefined)
    .finally(page.showBusy('正在加载中...'))
  if (got?.statusCode !== 200) return ShowToast('文件加载失败')
  if (page.inUse())
    await openDocument({ path: got.tempPath, name: fileName(key), menu }).catch(() => ShowToast('暂不支持此类型'))
}

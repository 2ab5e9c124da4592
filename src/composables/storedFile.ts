import { loading } from '@/platform/dialogs'
import { openDocument } from '@/platform/files'
import { download } from '@/platform/network'
import { ShowToast } from '@/utils/common'
import { fileName } from '@/utils/fileKind'
import { formatImage } from '@/utils/image'

/** Fetches a document of the image host and shows it. */
export async function openStoredFile(key: string, { menu = false } = {}): Promise<void> {
  loading.show({ title: '正在加载中...', mask: true })
  const got = await download({ url: formatImage(key) }).catch(() => undefined)
  loading.hide()
  if (got?.statusCode !== 200) return ShowToast('文件加载失败')
  await openDocument({ path: got.tempPath, name: fileName(key), menu }).catch(() => ShowToast('暂不支持此类型'))
}

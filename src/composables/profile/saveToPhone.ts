import { fileType, type Download } from '@/model/download'
import { localFile, localPath } from '@/platform/localFiles'
import { currentPage } from '@/platform/pages'
import { saveAs, saveToAlbum } from '@/platform/preview'
import { ShowToast } from '@/platform/dialogs'
import { fileName } from '@/utils/fileKind'
import { formatImage } from '@/utils/image'

/** "下载到手机": hands the file of a download record to the browser. */
export async function saveToPhone({ files_url, files_type }: Download): Promise<void> {
  const { say, showBusy } = currentPage()!
  const ended = showBusy('下载中', { mask: false })
  try {
    const file = await localFile(formatImage(files_url))
    if (files_type === fileType.document) await saveAs(file, fileName(file.name))
    else await saveToAlbum(localPath(file, { temporary: true }), files_type === fileType.video ? 'video' : 'image')
    say('下载成功', 'success')
  } catch {
    ShowToast('下载失败')
  } finally {
    ended()
  }
}

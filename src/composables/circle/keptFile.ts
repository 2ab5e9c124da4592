/** Opens documents for the page `setUp/download`, and keeps copies on the phone. */
import { PlatformError } from '@/platform/failure'
import { openDocument, saveFile } from '@/platform/files'
import { download } from '@/platform/download'
import { currentPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { ShowToast } from '@/platform/dialogs'
import { fileName } from '@/utils/fileKind'
import { formatImage } from '@/utils/image'
import { asRecord, entriesOf, textOf } from '@/utils/untrustedRecord'

interface Copy {
  path: string
  key: string
}

const UNSUPPORTED = 2
const isCopy = (one: unknown): one is Copy => ['path', 'key'].every((name) => textOf(asRecord(one), name))
const copies = () => entriesOf(storage.get('seeFile'), isCopy)

/** Opens the copy. Returns false if it is gone. */
async function show({ path, key }: Copy): Promise<boolean> {
  try {
    await openDocument({ path, name: fileName(key) })
  } catch (failure) {
    const there = failure instanceof PlatformError && failure.code === UNSUPPORTED
    ShowToast(there ? '暂不支持此类型' : '查看本地文件失败')
    return there
  }
  return true
}

export async function openKeptFile(key: string, onProgress: (percent: number) => void): Promise<true> {
  const page = currentPage()
  const kept = copies().findLast((copy) => copy.key === key)
  if (kept && (await show(kept))) return true
  const { statusCode, tempPath } = await download({ url: formatImage(key), onProgress })
  if (statusCode !== 200) throw new PlatformError(`downloadFile:fail ${statusCode}`)
  // A private window can't keep the file, but shows it.
  const saved = await saveFile(tempPath).catch(() => undefined)
  if (saved) storage.set('seeFile', [...copies().filter((copy) => copy.key !== key), { path: saved.savedPath, key }])
  if (page?.inUse()) await show({ path: saved?.savedPath ?? tempPath, key })
  return true
}

/** Saves files, opens documents, and clears the cache. */
import { PlatformError } from './failure'
import { fetchCode } from './late'
import { dropTemporaries, extensionOf, localFile, SAVED_PREFIX, temporarySize } from './localFiles'
import { present } from './present'
import { randomId } from './system'

export async function saveFile(tempPath: string): Promise<{ savedPath: string }> {
  const file = await localFile(tempPath)
  const extension = extensionOf(file.name, file.type)
  const savedPath = `${SAVED_PREFIX}${randomId()}${extension && `.${extension}`}`
  const { keepFile } = await fetchCode(() => import('./savedFiles'))
  try {
    await keepFile(savedPath, file)
  } catch (error) {
    throw new PlatformError(`saveFile:fail ${(error as Error).message}`, 1, '存储空间不足，文件未保存')
  }
  return { savedPath }
}

const viewers: Record<string, 'pdf' | 'image' | 'text' | 'card'> = {
  ...Object.fromEntries(['jpg', 'jpeg', 'png', 'gif', 'webp', 'svg', 'bmp'].map((one) => [one, 'image'] as const)),
  ...Object.fromEntries(['doc', 'docx', 'xls', 'xlsx', 'ppt', 'pptx'].map((one) => [one, 'card'] as const)),
  ...Object.fromEntries(['txt', 'csv', 'md'].map((one) => [one, 'text'] as const)),
  pdf: 'pdf',
}

export async function openDocument(options: { path: string; name?: string; menu?: boolean }): Promise<void> {
  const { path, name, menu = false } = options
  const file = await localFile(path)
  const viewer = viewers[extensionOf(file.name, file.type)]
  if (!viewer) throw new PlatformError('openDocument:fail the type is not supported', 2, '暂不支持此类型')
  void present(() => import('./DocumentScreen.vue'), { file, viewer, menu, title: name }).catch(() => {})
}

/** The size, in bytes, of what `clearCache` removes. */
export async function cacheSize(): Promise<number> {
  let size = temporarySize()
  for (const name of (await globalThis.caches?.keys()) ?? []) {
    const answers = await (await caches.open(name)).matchAll()
    for (const answer of answers) size += (await answer.blob()).size
  }
  return size
}

export async function clearCache(): Promise<void> {
  dropTemporaries()
  for (const name of (await globalThis.caches?.keys()) ?? []) await caches.delete(name)
}

/** The pictures and documents attached to a text. */
import { computed, watch } from 'vue'
import { uploadAttachment, type UploadType } from '@/api/upload'
import { useUploads, type NewFile } from '@/components/upload/useUploads'
import { FILES_FAILED } from '@/composables/pageUploads'
import { PICTURE_FAILED, pickPictures, uploadPictures } from '@/composables/publish/pictures'
import { documentTypes } from '@/model/documentTypes'
import { extensionOf, localPath } from '@/platform/localFiles'
import { currentPage, usePage } from '@/platform/pages'
import { chooseFiles } from '@/platform/pickers'
import { ShowToast } from '@/platform/dialogs'

interface Options {
  /** The keys of files that are already stored. */
  given: string[]
  folder: UploadType
}

function useFiles(given: string[], send: (file: NewFile) => Promise<string>, together: boolean) {
  const uploads = useUploads({ given, send, together, write() {}, pending() {} })
  return { ...uploads, keys: computed(() => uploads.tiles.value.flatMap(({ stored }) => stored ?? [])) }
}

export type Attachments = ReturnType<typeof useFiles> & { pick(): Promise<void> }

const hasFailed = ({ tiles }: Pick<Attachments, 'tiles'>) => tiles.value.some(({ status }) => status === 'failed')

/** `count`: how many pictures can be picked at once. */
export function usePictures({
  given,
  folder,
  count = 18,
  extensions,
}: Options & { count?: number; extensions?: string[] }): Attachments {
  const files = useFiles(given, async ({ path }) => (await uploadPictures([path], folder))[0]!, false)
  const { say, showBusy } = usePage()
  async function pick() {
    const picked = await pickPictures(count, extensions)
    if (!picked.length) return
    await files.add(picked).finally(showBusy('上传图片中'))
    const failed = files.tiles.value.slice(-picked.length).some(({ status }) => status === 'failed')
    if (failed) ShowToast(PICTURE_FAILED)
    else say('上传图片成功')
  }
  return { ...files, pick }
}

export function useDocuments({ given, folder, megabytes = 10 }: Options & { megabytes?: number }): Attachments {
  const files = useFiles(given, ({ path }) => uploadAttachment(path, folder), true)

  function refusal({ name, type, size }: File): string {
    if (!Object.hasOwn(documentTypes, extensionOf(name, type))) return '暂不支持此类型'
    if (size > megabytes * 1024 * 1024) return `文件不能超过${megabytes}MB`
    return files.tiles.value.some((tile) => tile.name === name && tile.status !== 'failed') ? '已上传重复文件' : ''
  }

  async function pick() {
    const chosen = await chooseFiles({ accept: Object.values(documentTypes).join(), multiple: true }).catch(() => [])
    const refused = chosen.map(refusal).find(Boolean)
    if (refused) ShowToast(refused)
    const taken = chosen.filter((file) => !refusal(file))
    // If a failed file is picked again, its old entry is removed.
    for (const { id, name } of files.tiles.value) if (taken.some((file) => file.name === name)) files.remove(id)
    await files.add(taken.map((file) => ({ name: file.name, path: localPath(file) })))
  }
  return { ...files, pick }
}

/** Waits for running uploads. Returns false if a file couldn't be stored, or if the user has gone back meanwhile:
 *  `keptInput` then increases `page.moves`, and closes the page once all files are stored. */
export async function allStored(...lists: Attachments[]): Promise<boolean> {
  const page = currentPage()!
  const { moves } = page
  const running = () => lists.some((list) => list.running.value)
  if (running()) {
    const ended = page.showBusy('正在上传中...')
    await new Promise((resolve) => watch(running, resolve, { once: true }))
    ended()
  }
  const failed = lists.some(hasFailed)
  if (failed) ShowToast(FILES_FAILED)
  return !failed && page.moves === moves
}

/** The files that the fields of a page are uploading. */
import { inject, onScopeDispose } from 'vue'
import type { BackSource } from '@/platform/page'
import { onBackPress, pageKey, type PageInstance } from '@/platform/pages'
import { pause } from '@/utils/pause'

type FileStates = () => readonly { status: 'uploading' | 'success' | 'failed' }[]
const uploads = new WeakMap<PageInstance, Set<FileStates>>()

/** Tells the page about the files of an upload field. */
export function reportUploads(files: FileStates): void {
  const page = inject(pageKey, undefined)
  if (!page) return
  const all = uploads.get(page) ?? new Set()
  uploads.set(page, all.add(files))
  onScopeDispose(() => all.delete(files))
}

export const FILES_FAILED = '有文件上传失败，请重试或删除'
const hasFiles = (page: PageInstance, state: 'uploading' | 'failed') =>
  [...(uploads.get(page) ?? [])].some((files) => files().some(({ status }) => status === state))
export const isUploading = (page: PageInstance) => hasFiles(page, 'uploading')
export const hasFailedFiles = (page?: PageInstance) => Boolean(page && hasFiles(page, 'failed'))

const waiting = new WeakSet<PageInstance>()
/** Runs when the user goes back during an upload. Only uploaded files can be kept for the next visit, so the page
 *  closes after the upload. If the user goes back a second time, it closes at once, without the unfinished files. */
async function leaveWithFiles(page: PageInstance, from: BackSource): Promise<void> {
  waiting.add(page)
  // Tells `stayChecker` that the user is leaving.
  page.moves++
  const ended = page.showBusy('正在上传中...')
  // `page.busy` has further entries while other work runs, such as the check of an identity card.
  while (isUploading(page) || page.busy.length > 1) await pause(50)
  ended()
  await pause()
  waiting.delete(page)
  if (!hasFailedFiles(page)) void page.back(1, {}, from)
}

/** Keeps the page open until its uploads have ended when the user goes back. */
export const leaveAfterUploads = (page: PageInstance) =>
  onBackPress((from) => {
    if (from === 'call' || waiting.has(page) || !isUploading(page)) return false
    void leaveWithFiles(page, from)
    return true
  })

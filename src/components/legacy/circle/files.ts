/** The files of a circle post from the older operations of the back end. */
import { recordDownload, SAVE_BUTTON } from '@/composables/feed/downloadRecord'
import { record } from '@/composables/query'
import { fileType } from '@/model/download'
import { legacyRole, type LegacyPost, type LegacySettings } from '@/model/legacyCircle'
import { actionSheet } from '@/platform/dialogs'
import { push } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { isOn } from '@/utils/flags'

export function fileRefusal({ role }: LegacyPost, settings?: LegacySettings): string | undefined {
  if (!settings) return '圈子设置加载中，请稍后再试'
  return isOn(record(settings.SZNRBHQX).is_download) && role !== legacyRole.owner ? '禁止下载文件' : undefined
}

export function openFile(file: string): void {
  storage.set('filePath', file)
  void push({ path: '/pages/circle/setUp/download', query: { file } })
}

export async function offerSaving(file: string, { id }: LegacyPost): Promise<void> {
  if (await actionSheet({ items: [SAVE_BUTTON] }).catch(() => undefined))
    await recordDownload(fileType.document, file, { with_circles: id })
}

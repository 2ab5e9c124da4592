/** The files that users have put into "我的下载". */
import type { NewDownload } from '../../src/model/download'
import { sequence, stamp } from './seed'

export interface SavedFile extends NewDownload {
  id: number
  by: number
  /** When it was pinned. */
  sort: number
  created_at: string
}

const nextDownload = sequence(27_001)
/** Latest first. */
export const downloads: SavedFile[] = []

type New = Pick<SavedFile, 'by' | 'files_type' | 'files_url'> & Partial<SavedFile>
export function keepDownload(values: New): void {
  const unknown = { with_news: '', with_circles: '', with_room: '' }
  downloads.unshift({ id: nextDownload(), sort: 0, created_at: stamp(), ...unknown, ...values })
}

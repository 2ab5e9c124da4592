import type { Id } from './answer'

/** Where a file was downloaded from. Unused fields are empty texts. */
export interface FileSource {
  with_news: Id
  with_circles: Id
  with_room: Id
}

export const fileType = { picture: 1, video: 2, document: 3 } as const

export interface NewDownload extends FileSource {
  files_type: (typeof fileType)[keyof typeof fileType]
  files_url: string
  uid?: Id
}

export interface Download extends NewDownload {
  id: Id
  title?: string
  nickname?: string
  popularity?: number
  cover?: string
  url?: string
  /** Above 0 when pinned. */
  sort?: number
  created_at: string
}

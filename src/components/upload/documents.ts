import { identVerify } from '@/api/lookup'
import type { BusinessLicence, IdCard } from '@/model/user'
import { formatImage } from '@/utils/image'

export const cardSamples = { face: '/static/quorvi/id-front.png', back: '/static/quorvi/id-back.png' }

export type DocumentKind = 'licence' | 'face' | 'back'
export type Recognised = IdCard & BusinessLicence

export interface DocumentOptions {
  text: string
  sample?: string
  round?: boolean
  megabytes?: number
  /** Stores the picture and returns its key, in place of the usual upload. */
  upload?(path: string): Promise<string>
  /** After a failed upload this toast shows, and the tile is emptied. Without this text the tile keeps the picture and
   *  offers a retry. */
  droppedText?: string
  expects?: DocumentKind
  uncheckedText?: string
  /** `from` turns the recognised data into values for the fields of `form`. A field keeps its value if the user has
   *  changed it during the upload, or if the server couldn't read it. */
  fills?: { form: Record<string, unknown>; from(read: Recognised): object | undefined }
}

/** Lets the server read a document from its picture. Returns undefined if the picture shows no document of this `kind`,
 *  and rejects if the server can't read the picture. */
export async function recognise(key: string, kind: DocumentKind): Promise<Recognised | undefined> {
  const isLicence = kind === 'licence'
  const { message, data } = await identVerify({
    type: isLicence ? 'business_license' : 'id_card',
    url: formatImage(key),
  })
  if (message !== 'success' || (!isLicence && !data)) throw new Error('the picture could not be read')
  return (isLicence ? Object.keys(data ?? {}).length : data[kind]) ? data : undefined
}

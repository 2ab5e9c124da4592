/** Options for pictures of documents, and what the server reads from licences and identity cards. */
import { identVerify } from '@/api/lookup'
import type { BusinessLicence, IdCard } from '@/model/user'
import { formatImage } from '@/utils/image'

export const cardSamples = { face: '/static/quorvi/id-front.svg', back: '/static/quorvi/id-back.svg' }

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
  /** The form to fill with the recognised data, except for fields that were changed meanwhile. */
  fills?: { form: Record<string, unknown>; from(read: Recognised): object | undefined }
}

/** Returns the data on a picture of a document, or undefined if it shows something else. Rejects if the picture can't
 *  be read. */
export async function recognise(key: string, kind: DocumentKind): Promise<Recognised | undefined> {
  const isLicence = kind === 'licence'
  const { message, data } = await identVerify({
    type: isLicence ? 'business_license' : 'id_card',
    url: formatImage(key),
  })
  if (message !== 'success' || (!isLicence && !data)) throw new Error('the picture could not be read')
  return (isLicence ? Object.keys(data ?? {}).length : data[kind]) ? data : undefined
}

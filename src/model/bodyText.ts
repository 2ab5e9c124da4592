import { plainText } from '@/utils/plainText'
import { charge, isRichText, newsType } from './news'
import { openingOf } from './outsiders'

/** An item's body as plain text. Only articles and polls contain HTML: in all other kinds "<" is an ordinary
 *  character. */
export const bodyText = (news_type: number | undefined, body?: string | null): string =>
  isRichText(news_type) ? plainText(body) : (body?.trim() ?? '')

interface Shareable {
  news_type?: number
  is_charge?: number
  view_scope?: number
  title?: string
  cover?: string[]
  detail?: { contnet?: string; content?: string }
}
interface Told {
  title: string
  text: string
  cover?: string
}
const FOR_FANS = '仅粉丝可见'
/** The texts and the cover for the preview of a shared link. People who don't follow the author or haven't paid see the
 *  preview, too. The text of a paid video isn't shortened, since it only describes the video. */
export function publicPart({ news_type, is_charge, view_scope, title = '', cover, detail }: Shareable): Told {
  if (view_scope === 3) return { title: FOR_FANS, text: FOR_FANS }
  const body = bodyText(news_type, detail?.contnet ?? detail?.content)
  const text = is_charge === charge.paid && news_type !== newsType.video ? openingOf(body) : body
  return { title, text, cover: cover?.[0] }
}

import { plainText } from '@/utils/plainText'
import { charge, isRichText, newsType } from './news'
import { openingOf } from './outsiders'

/** The text of an item's body. Only an article's is markup: in any other "<" is a sign like all the rest. */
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
/** What a share tells of an item: it also reaches people who don't follow its author, or haven't paid. A video's text is
 *  only its description. */
export function publicPart({ news_type, is_charge, view_scope, title = '', cover, detail }: Shareable): Told {
  if (view_scope === 3) return { title: FOR_FANS, text: FOR_FANS }
  const body = bodyText(news_type, detail?.contnet ?? detail?.content)
  const text = is_charge === charge.paid && news_type !== newsType.video ? openingOf(body) : body
  return { title, text, cover: cover?.[0] }
}

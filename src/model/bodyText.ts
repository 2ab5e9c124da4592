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
  detail?: { contnet?: string; content?: string }
}
/** What a share tells of an item: it also reaches people who don't follow its author, or haven't paid. A video's text is
 *  only its description. */
export function sharedText({ news_type, is_charge, view_scope, detail }: Shareable): string {
  if (view_scope === 3) return '仅粉丝可见'
  const text = bodyText(news_type, detail?.contnet ?? detail?.content)
  return is_charge === charge.paid && news_type !== newsType.video ? openingOf(text) : text
}

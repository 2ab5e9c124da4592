import { plainText } from '@/utils/plainText'
import { charge, isRichText, newsType } from './news'
import { openingOf } from './outsiders'

/** The text of an item's body. Only an article's is markup: in any other "<" is a sign like all the rest. */
export const bodyText = (news_type: number | undefined, body?: string | null): string =>
  isRichText(news_type) ? plainText(body) : (body?.trim() ?? '')

interface Shareable {
  news_type?: number
  is_charge?: number
  detail?: { contnet?: string; content?: string }
}
/** What a share tells of an item: it also reaches people who haven't paid. A video's text is only its description. */
export function sharedText({ news_type, is_charge, detail }: Shareable): string {
  const text = bodyText(news_type, detail?.contnet ?? detail?.content)
  return is_charge === charge.paid && news_type !== newsType.video ? openingOf(text) : text
}

import { plainText } from '@/utils/plainText'
import { isRichText } from './news'

/** The text of an item's body. Only an article's is markup: in any other "<" is a sign like all the rest. */
export const bodyText = (news_type: number | undefined, body?: string | null): string =>
  isRichText(news_type) ? plainText(body) : (body?.trim() ?? '')

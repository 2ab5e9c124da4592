import { hold, parseHtml } from '@/platform/parseHtml'
import { withoutGaps } from './written'

/** The text of HTML. No script in it runs, and no picture loads. */
export function plainText(markup?: string | null): string {
  if (!markup || !/[<&]/.test(markup)) return markup?.trim() ?? ''
  const parted = markup.replace(/<(br|\/p|\/div|\/li|\/h\d|\/tr)\b/gi, '\n$&')
  const body = parseHtml(hold(parted))
  for (const unseen of body.querySelectorAll('script, style, noscript, template')) unseen.remove()
  return withoutGaps(body.textContent ?? '').trim()
}

/** HTML from the server or from users, cleaned for showing. */
import createCleaner from 'dompurify'
import { heldName, hold, parseHtml, release } from './parseHtml'

const TAGS =
  'a abbr address article b big blockquote br caption center cite code col colgroup dd del details div dl dt em ' +
  'figcaption figure font h1 h2 h3 h4 h5 h6 hr i img ins kbd li mark ol p pre q s section small span strike strong ' +
  'sub summary sup table tbody td tfoot th thead tr u ul video audio source'
const ATTRIBUTES =
  'href src alt title width height align valign color face size colspan rowspan start type class style ' +
  'controls poster preload playsinline loop muted'

const ADDRESS = /^(https?:|\/(?!\/)|data:image\/(png|jpe?g|gif|webp);base64,)/i

/** The styles that a text may have. None of them can cover the app or load something from elsewhere. */
const STYLE =
  /^\s*(color|background-color|font|text|line-height|letter-spacing|white-space|width|max-width|height|margin|padding|border|vertical-align|list-style)[a-z-]*\s*:[^(\\]*(rgba?\([\d\s.,%]+\)[^(\\]*)?$/i
/** Only the editor's classes are allowed: with the app's own ones a text could imitate the app's controls. */
const CLASS = /^ql-[a-z\d-]+$/

const keep = (text: string, by: string, fits: RegExp) =>
  text
    .split(by)
    .filter((part) => fits.test(part))
    .join(by)

const cleaner = createCleaner()

cleaner.addHook('uponSanitizeAttribute', (_, attribute) => {
  if (attribute.attrName === 'style') attribute.attrValue = keep(attribute.attrValue, ';', STYLE)
  if (attribute.attrName === 'class') attribute.attrValue = keep(attribute.attrValue, ' ', CLASS)
  if (['href', 'src', 'poster'].includes(attribute.attrName))
    attribute.keepAttr = ADDRESS.test(attribute.attrValue.trim())
})
cleaner.addHook('afterSanitizeAttributes', (element) => {
  if (element.tagName === 'IMG') {
    element.setAttribute('loading', 'lazy')
    // Without an `alt` attribute, screen readers may read out the address.
    if (!element.hasAttribute('alt')) element.setAttribute('alt', '')
  }
})

export function sanitize(html: string): string {
  const clean = cleaner.sanitize(hold(html), {
    ALLOWED_TAGS: TAGS.split(' ').map(heldName),
    ALLOWED_ATTR: ATTRIBUTES.split(' '),
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  })
  // Without a removed element, such as a button, a paragraph may be left within another. Parsing ends the outer one.
  return release(parseHtml(clean).innerHTML)
}

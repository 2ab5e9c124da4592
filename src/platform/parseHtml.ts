/** Browsers open these elements again in every later paragraph, until they are closed. */
const FORMATTING = ['b', 'big', 'code', 'em', 'font', 'i', 's', 'small', 'strike', 'strong', 'tt', 'u']
const TAGS = new RegExp(`<(/?)(${FORMATTING.join('|')})(?=[\\s/>])`, 'gi')
const HELD = 'held-'

/** Parses HTML from the server or from users. No script in it runs, and no picture loads.
 *
 *  A short text with 400 unclosed formatting elements could become millions of elements, and stop the phone. So these
 *  elements have other names while the browser parses the text: then they end with their paragraph. */
export function parseHtml(html: string): HTMLElement {
  const { body } = new DOMParser().parseFromString(html.replace(TAGS, `<$1${HELD}$2`), 'text/html')
  for (const held of body.querySelectorAll(FORMATTING.map((name) => HELD + name).join())) {
    const element = body.ownerDocument.createElement(held.localName.slice(HELD.length))
    for (const attribute of held.attributes) element.setAttributeNode(attribute.cloneNode() as Attr)
    while (held.firstChild) element.append(held.firstChild)
    held.replaceWith(element)
  }
  return body
}

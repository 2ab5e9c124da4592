/** Browsers open these elements again in every later paragraph, until they are closed. */
const FORMATTING = 'a b big code em font i nobr s small strike strong tt u'.split(' ')
const TAGS = new RegExp(`<(/?)(${FORMATTING.join('|')})(?=[\\s/>])`, 'gi')

/** Parses HTML from the server or from users. No script in it runs, and no picture loads. */
export const parseHtml = (html: string): HTMLElement => new DOMParser().parseFromString(html, 'text/html').body

/** Gives formatting elements other names, so that they end with their paragraph while the browser parses the text.
 *  Otherwise a short text with 400 unclosed ones could become millions of elements, and stop the phone. */
export const hold = (html: string): string => html.replace(TAGS, '<$1held-$2')
export const heldName = (name: string): string => (FORMATTING.includes(name) ? `held-${name}` : name)
/** Gives them their names again. Newer browsers escape "<" in attributes. */
export const release = (html: string): string => html.replace(/(<|&lt;)(\/?)held-/g, '$1$2')

/** The rich-text editor. */
import { BlockEmbed } from 'quill/blots/block'
import Quill, { Delta, Parchment, type Range } from 'quill/core'
import { AlignClass } from 'quill/formats/align'
import Blockquote from 'quill/formats/blockquote'
import Bold from 'quill/formats/bold'
import { ColorStyle } from 'quill/formats/color'
import Header from 'quill/formats/header'
import Image from 'quill/formats/image'
import Italic from 'quill/formats/italic'
import Link from 'quill/formats/link'
import List from 'quill/formats/list'
import Script from 'quill/formats/script'
import Strike from 'quill/formats/strike'
import Underline from 'quill/formats/underline'
import { sanitize } from './html'

class Divider extends BlockEmbed {
  static override blotName = 'divider'
  static override tagName = 'HR'
}

/** The editor can't edit tables. A table in a text is kept whole, like a picture. */
class WholeTable extends BlockEmbed {
  static override blotName = 'wholeTable'
  static override tagName = 'TABLE'
  static override create(rows: string) {
    const table = super.create() as HTMLElement
    table.innerHTML = rows
    table.contentEditable = 'false'
    return table
  }
  static override value = (table: HTMLElement) => table.innerHTML
}

const { Scope, StyleAttributor } = Parchment
const blots = [Blockquote, Bold, Divider, Header, Image, Italic, Link, List, Script, Strike, Underline, WholeTable]
for (const blot of blots) Quill.register(blot, true)
Quill.register(
  {
    'formats/align': AlignClass,
    'formats/color': ColorStyle,
    'formats/fontSize': new StyleAttributor('fontSize', 'font-size', { scope: Scope.INLINE }),
    'formats/lineHeight': new StyleAttributor('lineHeight', 'line-height', { scope: Scope.BLOCK }),
  },
  true,
)

export type Formats = Record<string, unknown>

export interface Contents {
  html: string
  /** Without the closing line break. */
  text: string
  pictures: string[]
}

export interface RichTextOptions {
  html: string
  placeholder: string
  onFormats(formats: Formats): void
  /** Whether a picture in a pasted text may stay. */
  keepsPasted(src: string): boolean
  /** Gets picture files that were pasted or dropped. */
  onFiles(files: File[]): void
}

export const EMPTY_HTML = '<p><br></p>'

/** Quill drops the ideographic space (U+3000), with which Chinese paragraphs begin. So `STAND_IN` replaces this space
 *  while Quill reads a text. */
const [WIDE_BLANK, STAND_IN] = ['\u3000', '\ufdd0']

function cleaned(html: string, keeps: (src: string) => boolean): string {
  const { body } = new DOMParser().parseFromString(sanitize(html), 'text/html')
  for (const image of body.querySelectorAll('img')) {
    const src = image.getAttribute('src') ?? ''
    // The browser copies a picture from a page of the app with its whole address.
    const kept = [src, src.replace(location.origin, '')].find(keeps)
    if (kept) image.setAttribute('src', kept)
    else image.remove()
  }
  return body.innerHTML
}

/** Replaces a list of the editor by real `ol` and `ul` lists. The editor makes every list an `ol`, and names the
 *  kind of each entry in `data-list`. */
function splitList(list: Element): void {
  let run: Element | undefined
  for (const entry of Array.from(list.children)) {
    const tag = entry.getAttribute('data-list') === 'ordered' ? 'ol' : 'ul'
    if (run?.localName !== tag) list.before((run = list.ownerDocument.createElement(tag)))
    entry.removeAttribute('data-list')
    run.append(entry)
  }
  list.remove()
}

function written(root: HTMLElement): Omit<Contents, 'text'> {
  const { body } = new DOMParser().parseFromString(root.innerHTML.replaceAll('\ufeff', ''), 'text/html')
  for (const own of body.querySelectorAll('.ql-ui, .ql-cursor')) own.replaceWith(...own.childNodes)
  for (const table of body.querySelectorAll('table')) table.removeAttribute('contenteditable')
  body.querySelectorAll(':scope > ol').forEach(splitList)
  while (body.lastElementChild?.outerHTML === EMPTY_HTML) body.lastElementChild.remove()
  // Makes leading and repeated blanks non-breaking: the page that shows the text would collapse them.
  const texts = document.createTreeWalker(body, NodeFilter.SHOW_TEXT)
  for (let text = texts.nextNode(); text; text = texts.nextNode())
    text.nodeValue = text.nodeValue!.replace(/^ | (?= )/g, '\u00a0')
  const pictures = [...body.querySelectorAll('img')].map((image) => image.getAttribute('src')!)
  return { html: body.innerHTML || EMPTY_HTML, pictures }
}

export function createRichText(host: HTMLElement, options: RichTextOptions) {
  const quill = new Quill(host, {
    placeholder: options.placeholder,
    modules: {
      history: { userOnly: true },
      uploader: {
        mimetypes: ['image/png', 'image/jpeg', 'image/gif', 'image/webp'],
        handler: (_: Range, files: File[]) => options.onFiles(files),
      },
    },
  })
  const { root, clipboard } = quill

  const convert = clipboard.convert.bind(clipboard)
  function read(html: string, keeps: (src: string) => boolean, formats?: Formats): Delta {
    const { ops } = convert({ html: cleaned(html, keeps).replaceAll(WIDE_BLANK, STAND_IN) }, formats)
    return new Delta(JSON.parse(JSON.stringify(ops).replaceAll(STAND_IN, WIDE_BLANK)) as Delta['ops'])
  }
  clipboard.convert = ({ html, text }, formats) =>
    html ? read(html, options.keepsPasted, formats) : convert({ text }, formats)
  quill.setContents(read(options.html, (src) => /^(https?:|\/)/.test(src)))

  /** Where the cursor is, or was before a picker or panel took the focus. */
  let cursor: Range = { index: quill.getLength() - 1, length: 0 }
  function follow() {
    if (quill.hasFocus()) cursor = quill.getSelection() ?? cursor
    options.onFormats(quill.getFormat(cursor))
  }
  quill.on('editor-change', follow)
  // While an input method is composing the first word, the library still takes the editor for empty. The CSS class
  // `composing` hides the placeholder meanwhile.
  root.addEventListener('compositionstart', () => root.classList.add('composing'))
  root.addEventListener('compositionend', () => root.classList.remove('composing'))
  // The library makes many of the writer's changes by itself, such as pasting, cutting and line breaks. The browser
  // then fires no `input` event.
  quill.on('text-change', (_change, _before, source) => {
    if (source === 'user') root.dispatchEvent(new Event('input', { bubbles: true }))
  })

  const reveal = () => void (quill.hasFocus() && quill.scrollSelectionIntoView())
  // Scrolls to the cursor when an inserted picture has loaded, since the picture pushes the cursor down.
  root.addEventListener('load', reveal, true)

  /** Ends the composition of an input method and keeps its text. */
  async function settle(): Promise<void> {
    if (!quill.composition.isComposing) return
    const focused = quill.hasFocus()
    root.blur()
    await new Promise((resolve) => setTimeout(resolve))
    if (focused) root.focus()
  }

  /** Replaces the selection. If `focused` is false, the keyboard stays closed. */
  function insert(added: Delta, focused = true): void {
    const { index, length } = cursor
    // Without this, the library restores the selection after the change, which opens the keyboard.
    if (!focused) quill.blur()
    quill.updateContents(new Delta().retain(index).delete(length).concat(added), 'user')
    cursor = { index: index + added.length(), length: 0 }
    if (focused) quill.setSelection(cursor, 'user')
  }
  const placeInLine = () => {
    const [line, offset] = quill.getLine(cursor.index)
    return { atStart: !offset, atEnd: offset >= (line?.length() ?? 0) - 1, formats: line?.formats() as Formats }
  }

  const contents = (): Contents => ({ ...written(root), text: quill.getText().replace(/\n$/, '') })
  const settled =
    <A extends unknown[], R>(act: (...args: A) => R) =>
    async (...args: A): Promise<R> => {
      await settle()
      return act(...args)
    }

  return {
    root,
    /** Returns the contents at once. Text that an input method is still composing is in `html`, but not in `text`. */
    unsettled: contents,
    contents: settled(contents),
    /** `false` removes a format. */
    format: settled((name: string, value: unknown) => {
      if (!quill.hasFocus()) quill.setSelection(cursor, 'silent')
      quill.format(name, value, 'user')
      follow()
    }),
    insertPictures: settled((addresses: string[]) => {
      const pictures = new Delta(
        addresses.map((image) => ({ insert: { image }, attributes: { alt: '图片', width: '100%' } })),
      )
      const { atEnd, formats } = placeInLine()
      insert(atEnd ? pictures.insert('\n', formats) : pictures)
    }),
    /** Inserts a small picture into the line, such as an emoji. */
    insertSign: settled((image: string) =>
      insert(new Delta().insert({ image }, { alt: '图片', width: '20' }), quill.hasFocus()),
    ),
    insertDivider: settled(() => {
      const { atStart, formats } = placeInLine()
      insert((atStart ? new Delta() : new Delta().insert('\n', formats)).insert({ divider: true }))
    }),
    undo: settled(() => quill.history.undo()),
    redo: settled(() => quill.history.redo()),
    reveal,
  }
}

export type RichText = ReturnType<typeof createRichText>

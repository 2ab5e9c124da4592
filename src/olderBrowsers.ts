/** Adds the newer functions that the app uses to older browsers. `main.ts` loads this file before it starts the app, but
 *  only in browsers that lack the newest of them: `URL.canParse` in Chromium and Safari, `role` in Firefox. The checks
 *  accept a function that is added here once `lib` in `tsconfig.json` or `exceptions` in `oxlint.config.js` names it. */
import 'core-js/es/array/find-last'
import 'core-js/es/array/find-last-index'
import 'core-js/es/array/to-reversed'
import 'core-js/es/array/to-sorted'
import 'core-js/es/array/to-spliced'
import 'core-js/es/array/with'
import 'core-js/es/object/has-own'
import 'core-js/es/string/to-well-formed'
import 'core-js/stable/structured-clone'
import './styles/inert.css'

URL.canParse = (url, base) => {
  try {
    return Boolean(new URL(url, base))
  } catch {
    return false
  }
}

AbortSignal.timeout ??= (time) => {
  const controller = new AbortController()
  setTimeout(() => controller.abort(new DOMException('signal timed out', 'TimeoutError')), time)
  return controller.signal
}

globalThis.reportError ??= (error) =>
  void setTimeout(() => {
    throw error
  })

// These browsers don't tell when a file chooser is closed without a choice. The next tap on the page shows it: otherwise
// the app would wait for the choice for ever, and no longer notice that it is hidden and shown. A slow phone needs a
// moment to open the file chooser: a second tap meanwhile doesn't count.
HTMLInputElement.prototype.click = function () {
  HTMLElement.prototype.click.call(this)
  const cancel = () => this.dispatchEvent(new Event('cancel'))
  const listen = () => addEventListener('pointerdown', cancel, { capture: true, once: true })
  if (this.type === 'file') setTimeout(listen, 2000)
}

for (const name of ['role', 'ariaBusy', 'ariaHidden', 'ariaInvalid', 'ariaLabel', 'ariaMultiLine']) {
  if (name in Element.prototype) continue
  const attribute = name.toLowerCase().replace('aria', 'aria-')
  Object.defineProperty(Element.prototype, name, {
    get(this: Element) {
      return this.getAttribute(attribute)
    },
    set(this: Element, value?: string | null) {
      if (value) this.setAttribute(attribute, value)
      else this.removeAttribute(attribute)
    },
  })
}

if (!('inert' in HTMLElement.prototype)) {
  Object.defineProperty(HTMLElement.prototype, 'inert', {
    get(this: HTMLElement) {
      return this.hasAttribute('inert')
    },
    set(this: HTMLElement, inert: boolean) {
      this.toggleAttribute('inert', inert)
    },
  })
  document.addEventListener('focusin', ({ target }) => {
    if ((target as HTMLElement).closest('[inert]')) (target as HTMLElement).blur()
  })
}

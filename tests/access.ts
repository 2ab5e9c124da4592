/** Checks the current page for keyboard and screen reader users. */
import type { Page } from '@playwright/test'
import type axe from 'axe-core'
import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import { createRequire } from 'node:module'
import type { AddressInfo } from 'node:net'

/** These rules are off, since the design sets the contrasts, and doesn't underline all links in texts. */
const rules = { 'color-contrast': { enabled: false }, 'link-in-text-block': { enabled: false } }

/** Finds fields whose name for screen readers is missing, or taken from a button in their label. */
async function unnamedFields(page: Page): Promise<string[]> {
  const cdp = await page.context().newCDPSession(page)
  const { nodes } = await cdp.send('Accessibility.getFullAXTree')
  await cdp.detach()
  const shown = nodes.filter(({ ignored }) => !ignored)
  const isNamedByButton = (field: (typeof nodes)[number]) =>
    shown.some(
      ({ role, name, parentId }) =>
        role?.value === 'button' && parentId === field.parentId && name?.value === field.name?.value,
    )
  return shown
    .filter(({ role }) => /^(textbox|searchbox|spinbutton|combobox)$/.test(role?.value))
    .filter((field) => !field.name?.value || isNamedByButton(field))
    .map(({ name }) => `a field is called "${name?.value}"`)
}

/** Serves axe as a file that the browser can cache. */
const server = createServer((_request, answer) =>
  answer
    .writeHead(200, { 'content-type': 'text/javascript', 'cache-control': 'max-age=3600' })
    .end(readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'))),
)
  .listen(0, '127.0.0.1')
  .unref()

export async function accessFaults(page: Page): Promise<string[]> {
  await page.addScriptTag({ url: `http://127.0.0.1:${(server.address() as AddressInfo).port}` })
  const { violations } = await page.evaluate(
    (rules) =>
      // Not checked: pages below this one, two controls whose roles Vant sets, and the text in an editor.
      (window as unknown as { axe: typeof axe }).axe.run(
        { exclude: ['.page[inert]', '.van-picker-column', '.van-field[role="button"]', '.ql-editor'] },
        { resultTypes: ['violations'], iframes: false, preload: false, rules },
      ),
    rules,
  )
  const faults = violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id} at ${html.slice(0, 200)}`))
  return [...faults, ...(await unnamedFields(page))]
}

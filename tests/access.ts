/** What keyboards and screen readers meet on the page on top. */
import type { Page } from '@playwright/test'
import axe from 'axe-core'

/** The design fixes the contrasts, and links in text without a line. */
const rules = { 'color-contrast': { enabled: false }, 'link-in-text-block': { enabled: false } }

/** A label takes a field's placeholder away, and names it by the button in it, even by nothing. */
async function unnamedFields(page: Page): Promise<string[]> {
  const cdp = await page.context().newCDPSession(page)
  const { nodes } = await cdp.send('Accessibility.getFullAXTree')
  await cdp.detach()
  const namesOf = (roles: RegExp) =>
    nodes.filter(({ ignored, role }) => !ignored && roles.test(role?.value)).map(({ name }) => name?.value as string)
  const buttons = new Set(namesOf(/^button$/))
  return namesOf(/^(textbox|searchbox|spinbutton|combobox)$/)
    .filter((name) => !name || buttons.has(name))
    .map((name) => `a field is called "${name}"`)
}

export async function accessFaults(page: Page): Promise<string[]> {
  await page.evaluate(axe.source)
  const { violations } = await page.evaluate(
    (rules) =>
      // The control kit's wheels are lists of buttons, and its tappable fields are buttons; what people write is theirs.
      (window as unknown as { axe: typeof axe }).axe.run(
        { exclude: ['.page[inert]', '.van-picker-column', '.van-field[role="button"]', '.ql-editor'] },
        { resultTypes: ['violations'], iframes: false, preload: false, rules },
      ),
    rules,
  )
  const faults = violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id} at ${html.slice(0, 200)}`))
  return [...faults, ...(await unnamedFields(page))]
}

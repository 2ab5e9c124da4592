/** What keyboards and screen readers meet on the page on top, as axe-core judges it. */
import type { Page } from '@playwright/test'
import axe from 'axe-core'

/** The design fixes the contrasts, and links in text without a line. */
const rules = { 'color-contrast': { enabled: false }, 'link-in-text-block': { enabled: false } }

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
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id} at ${html.slice(0, 200)}`))
}

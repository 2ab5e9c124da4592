/** What keyboards and screen readers meet on the page on top, as axe-core judges it. */
import type { Page } from '@playwright/test'
import axe, { type NodeResult } from 'axe-core'

/** The design sets white on its orange, prices and chosen tabs in orange on white, and links in text without a line. */
const ORANGE = ['#fd5411', '#e4470a']
const rules = { 'link-in-text-block': { enabled: false } }
const isByDesign = ({ any: [check] }: NodeResult) => {
  const { fgColor, bgColor } = (check?.data ?? {}) as { fgColor?: string; bgColor?: string }
  return ORANGE.includes(fgColor!) || ORANGE.includes(bgColor!)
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
  return violations.flatMap(({ id, nodes }) =>
    nodes.filter((node) => !isByDesign(node)).map(({ html }) => `${id} at ${html.slice(0, 200)}`),
  )
}

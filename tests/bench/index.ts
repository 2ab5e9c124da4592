/** Measures the built app in Chromium, and fails if a figure misses its budget. */
import { chromium } from '@playwright/test'
import { readdirSync } from 'node:fs'
import { newPhone } from '../app'
import { startBackEnd } from '../backEnd'
import { findWholeChromium, phone } from '../chromium'
import { middle, type Bench } from './tools'

/**
 * Factor by which the processor is slowed down: 20 ms of work takes about 80 ms.
 */
const SLOWED = 4
const FRESH_PHONES = 5
const wanted = process.argv.slice(2)
/**
 * Each file here is an area, apart from this one and the tools. Names given as arguments narrow
 * the choice, and none means all.
 */
const areas = readdirSync(new URL('.', import.meta.url))
  .filter((file) => /^[^.]+\.ts$/.test(file))
  .map((file) => file.replace(/\.ts$/, ''))
  .filter((name) => name !== 'index' && name !== 'tools' && (!wanted.length || wanted.includes(name)))

/** A number is an upper limit. Any other text must match exactly. */
const meets = (value: string, budget: string) =>
  /^[\d.]+( \S+)?$/.test(budget) ? parseFloat(value) <= parseFloat(budget) : value === budget

/**
 * The header's last cell is empty, so it never counts as missed. The totals below subtract this
 * row.
 */
const rows = [['area', 'figure', 'measured', 'budget', '']]
const browser = await chromium.launch(findWholeChromium())

/**
 * Each call gets a browser context of its own, closed even after an error, so storage and cache
 * don't pass from one phone to the next.
 */
async function onPhone<T>(baseURL: string, use: (phone: Pick<Bench, 'page' | 'cdp'>) => Promise<T>): Promise<T> {
  const page = await newPhone(browser, { ...phone, baseURL })
  try {
    const cdp = await page.context().newCDPSession(page)
    await cdp.send('Performance.enable')
    await cdp.send('Emulation.setCPUThrottlingRate', { rate: SLOWED })
    return await use({ page, cdp })
  } finally {
    await page.context().close()
  }
}

for (const area of areas) {
  console.log(`measuring ${area}`)
  const { default: measure } = (await import(`./${area}.ts`)) as { default: (bench: Bench) => Promise<void> }
  const { origin, stop } = await startBackEnd()
  // A value such as "3, longest 80 ms" is read as 3 and misses a budget of 0, while a budget such
  // as "0, 1" is compared as text.
  const report: Bench['report'] = (figure, value, budget) =>
    void rows.push([area, figure, value, budget, meets(value, budget) ? '' : 'MISSED'])
  // The new phones run one after another, so they don't compete for the processor, but they share
  // the area's back end.
  const firstTime: Bench['firstTime'] = async (time) => {
    const times: number[] = []
    while (times.length < FRESH_PHONES) times.push(await onPhone(origin, ({ page }) => time(page)))
    return middle(times)
  }
  try {
    await onPhone(origin, (own) => measure({ ...own, report, firstTime }))
  } catch (error) {
    console.error(area, error)
    // "no" never equals "yes", so an area that breaks off adds a missed row, and the remaining
    // areas still run.
    report('its measurements ran to their end', 'no', 'yes')
  } finally {
    stop()
  }
}
await browser.close()

const widths = rows[0]!.map((_, column) => Math.max(...rows.map((row) => row[column]!.length)))
for (const row of rows) console.log(row.map((cell, column) => cell.padEnd(widths[column]!)).join('  '))

const missed = rows.filter((row) => row.at(-1)).length
console.log(`\n${rows.length - 1 - missed} of ${rows.length - 1} figures within their budget`)
if (missed) process.exitCode = 1

/** Measures the built app in Chromium with the processor slowed four times, and prints a table.
 *  Each area has a file beside this one; `npm run bench feed` runs one. */
import { chromium } from '@playwright/test'
import { readdirSync } from 'node:fs'
import { newPhone } from '../app'
import { startBackEnd } from '../backEnd'
import { findWholeChromium, phone } from '../chromium'
import { ms, type Bench } from './tools'

const SLOWED = 4
const wanted = process.argv.slice(2)
const areas = readdirSync(new URL('.', import.meta.url))
  .map((file) => file.replace(/\.ts$/, ''))
  .filter((name) => name !== 'index' && name !== 'tools' && (!wanted.length || wanted.includes(name)))

const rows = [['area', 'figure', 'measured', 'budget']]
const browser = await chromium.launch({ executablePath: findWholeChromium() })

for (const area of areas) {
  const { default: measure } = (await import(`./${area}.ts`)) as { default: (bench: Bench) => Promise<void> }
  const started = performance.now()
  const { origin, stop } = await startBackEnd()
  if (area === areas[0]) rows.push(['', 'back end ready', ms(performance.now() - started), '10 s with the build'])
  const page = await newPhone(browser, { ...phone, baseURL: origin })
  try {
    const cdp = await page.context().newCDPSession(page)
    await cdp.send('Performance.enable')
    await cdp.send('Emulation.setCPUThrottlingRate', { rate: SLOWED })
    await measure({ page, cdp, report: (...row) => void rows.push([area, ...row]) })
  } catch (error) {
    console.error(area, error)
    process.exitCode = 1
  } finally {
    await page.context().close()
    stop()
  }
}
await browser.close()

const widths = rows[0]!.map((_, column) => Math.max(...rows.map((row) => row[column]!.length)))
for (const row of rows) console.log(row.map((cell, column) => cell.padEnd(widths[column]!)).join('  '))

import type { Page } from '@playwright/test'
import { open } from '../app'
import { longTasks, middle, ms, scrollThrough, startApp, tapTo, tasksText, type Bench } from './tools'

const tab = (at: number) => `.home > nav > button:nth-of-type(${at})`

const TOOLS = '.mine .tool-grid'

async function started(page: Page) {
  await startApp(page, 'reader')
  await page.setExtraHTTPHeaders({ 'x-disturb': 'slow' })
}

export default async function ({ page, report, firstTime }: Bench) {
  const first = await firstTime((fresh) => started(fresh).then(() => tapTo(fresh, tab(4), TOOLS)))
  let extras = 0
  page.on('request', (request) => (extras += Number(/\/(PayPopup|ScanScreen|PlaceChooser)-/.test(request.url()))))
  await started(page)
  const taps: number[] = []
  for (let n = 0; n < 5; n++) {
    taps.push(await tapTo(page, tab(4), TOOLS))
    await page.waitForTimeout(300)
    await page.locator(tab(1)).click()
    await page.waitForTimeout(300)
  }
  report('first tap on 我的 to header and tools, before any answer', ms(first), '150 ms')
  report('later taps on 我的', ms(middle(taps.slice(1))), '150 ms')
  report('payment, scanner and place picker scripts with 我的', String(extras), '0')

  const asked = new Set<string>()
  page.on('request', (request) => /seed\/.*w\.svg/.test(request.url()) && asked.add(request.url()))
  await open(page, '/pages/mi/advert/advertMain')
  await page.waitForSelector('.text-page img')
  await page.waitForTimeout(1500)
  report('partner article: pictures asked for before the first scroll', String(asked.size), '10')
  const tasks = await longTasks(page, () => scrollThrough(page, '.page:not([inert]) .page-body'))
  report('partner article: tasks over 50 ms while scrolling', tasksText(tasks), '0')
}

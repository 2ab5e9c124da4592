/*
 * Measures the form that registers an agency: which extra scripts load with it, the time from the
 * tap to its first rows, and typing beside pictures of 5 MB. The first opening counts the scripts
 * and also loads the form's code, so the five timed openings after it measure a repeated visit.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { logIn, top } from '../app'
import { box, fillTiles, pictures } from '../registration'
import { button } from '../taps'
import { longTasks, middle, ms, tapTo, tasksText, type Bench } from './tools'

const ROWS = '.page:not([inert]) .form-page input'

export default async function ({ page, report }: Bench) {
  await logIn(page, 'reader')
  await page.goto('/#/pages/mi/homePage/switchInstitution')
  const door = top(page).getByRole('button', { name: '创建机构' })
  // The id lets `tapTo` find the button by a selector after each return.
  await door.evaluate((element) => (element.id = 'create'))
  // Each matching request adds 1 and all others add 0.
  let extras = 0
  page.on(
    'request',
    (request) => (extras += Number(/\/(PlaceChooser|PlatformMap|PayPopup|countries)-/.test(request.url()))),
  )
  await door.click()
  await button(page, '上传委托书').waitFor()
  report('map, payment and country scripts with the form', String(extras), '0')

  const times: number[] = []
  for (let n = 0; n < 5; n++) {
    await page.goBack()
    await page.waitForTimeout(700)
    times.push(await tapTo(page, '#create', ROWS))
    await page.waitForTimeout(700)
  }
  report('tap to the first rows of the registration', ms(middle(times)), '150 ms')

  // A file on disk, since a buffer would have to be decoded in the page.
  const folder = mkdtempSync(join(tmpdir(), 'quorvi-'))
  const scan = join(folder, 'scan.jpg')
  // The given length makes `Buffer.concat` fill up with zeros behind the picture's own bytes, so a
  // small sample becomes a file of exactly 5 MB.
  writeFileSync(scan, Buffer.concat([readFileSync(pictures.any)], 5 * 1024 * 1024))
  await fillTiles(page, scan)
  await box(page, '开户银行').click()
  await page.waitForTimeout(700)
  const tasks = await longTasks(page, () => page.keyboard.type('Haixia Bank Hubin Branch', { delay: 60 }))
  report('long tasks while typing beside eight pictures', tasksText(tasks), '0')
  rmSync(folder, { recursive: true })
}
